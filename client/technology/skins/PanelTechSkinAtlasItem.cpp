/*
 * Draws one skin of the atlas with its icon, marks and remaining time. The owner tells through
 * SetData whether goods for it are at hand, while ownership and end time are read from
 * TechDataManager at each redraw. Clicks and the end of the countdown go back through the two
 * callbacks.
 */
#include "client/technology/skins/PanelTechSkinAtlasItem.h"

#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/technology/TechDataManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/skin.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelTechSkinAtlasItem, nodes(GSkinIcon, GLeftTimeLabel), clicks(), controllers(Text_Show, grey_show, red_show));

void PanelTechSkinAtlasItem::SetData(const TechSkinInfo& skin, bool canUnlock, Clicked clicked,
                                     std::function<void()> over)
{
    _skin = &skin;
    _canUnlock = canUnlock;
    _clickCallback = std::move(clicked);
    _over = std::move(over);
    SkeinPanel::SetData();
}

void PanelTechSkinAtlasItem::Start()
{
    Panel->onClick.Add(this, &PanelTechSkinAtlasItem::OnClick);
    SetStart();
}

void PanelTechSkinAtlasItem::SetSelectedState(bool isSelected)
{
    Panel.As<ui::Button>()->SetSelected(isSelected);
}

void PanelTechSkinAtlasItem::UpdateView()
{
    ShowIcon(GSkinIcon, _skin->icon());
    const auto collection = TechDataManager::Instance();
    const bool isOwned = collection->IsSkinAtlasUnlocked(_skin->techSkinId);
    const int64_t end = collection->GetSkinAtlasUnlockLeftTimeById(_skin->techSkinId);
    // The clock is asked too, so an end that has already passed starts no countdown.
    const bool isForATime = isOwned && end > ServerClock::Now();
    SetPage("grey_show", !isOwned);
    // An owned skin gets no red mark, even when the bag could unlock it.
    SetPage("red_show", !isOwned && _canUnlock);
    SetPage("Text_Show", isForATime || end == TechDataManager::ForEver);
    // The order matters: the old countdown ends, the plain text is written, and only then may a
    // new countdown take over the label.
    Countdown::Stop(GLeftTimeLabel);
    GLeftTimeLabel->SetText(Localization::Get("SKIN_ATLAS_LEFTTIME_OWNED"));
    if (isForATime) Countdown::Show(GLeftTimeLabel, end, _over);
}
