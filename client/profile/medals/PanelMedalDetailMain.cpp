/*
 * Fills a small window about one medal from the config tables alone, with no request to the
 * server; an id without a row closes it again.
 */
#include "client/profile/medals/PanelMedalDetailMain.h"

#include "client/core/ConfigSets.h"
#include "client/profile/medals/Medals.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/role.h"

PANEL(PanelMedalDetailMain, nodes(MedalIcon, MedalName, MedalDes, EffectLabel, ConditionLabel), clicks(OnCloseClick));

void PanelMedalDetailMain::SetData(int32_t medalId)
{
    const auto* medal = Config<TLobbyAchievementMetal>().Get(medalId);
    if (!medal) return Close(); // of a newer client
    ShowIcon(MedalIcon, medal->icon());
    MedalName->SetText(medal->name());
    MedalDes->SetText(ui::Marked{medal->description()});
    EffectLabel->SetText(Medals::Effect(*medal));
    // Only an id is known here, not anybody's progress, so no state is passed.
    ConditionLabel->SetText(Medals::Conditions(*medal));
}
