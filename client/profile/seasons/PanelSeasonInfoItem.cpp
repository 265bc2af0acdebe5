/*
 * Draws a season matter with its icon and short text, and on a tap opens a popup that begins with
 * the same matter.
 */
#include "client/profile/seasons/PanelSeasonInfoItem.h"

#include "client/profile/seasons/PanelSeasonInfoDetailMain.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelSeasonInfoItem, nodes(GIconLoader, GDescText), clicks(OnItemClick));

void PanelSeasonInfoItem::SetData(const CompetitionSeasonIntro& intro)
{
    // Has to be a copy: the list this comes from is local to PanelSeasonInfo::UpdateView, and a
    // tap comes later.
    _introConfig = intro;
    SkeinPanel::SetData();
}

void PanelSeasonInfoItem::UpdateView()
{
    ShowIcon(GIconLoader, _introConfig.introIcon(), "赛季");
    GDescText->SetText(_introConfig.introShort());
}

void PanelSeasonInfoItem::OnItemClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelSeasonInfoDetailMain>()->SetData(_introConfig);
}
