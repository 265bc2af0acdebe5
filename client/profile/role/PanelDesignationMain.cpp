/*
 * Sorts all configured titles into an unlocked and a locked list, going by the medals handed to
 * SetData, and shows how many are unlocked.
 */
#include "client/profile/role/PanelDesignationMain.h"

#include "client/core/ConfigSets.h"
#include "config/tables/army.h"
#include "config/tables/role.h"

#include <algorithm>
#include <set>

PANEL(PanelDesignationMain, nodes(UnlockedList, LockedList, ProcessText), clicks(OnCloseClick), controllers(IsEmpty));

static std::set<int32_t> TitlesOf(const std::vector<Shared<MedalBean>>& medals)
{
    std::set<int32_t> titles;
    for (const auto& medal : medals) {
        const auto* row = Config<TLobbyAchievementMetal>().Get(medal->id);
        // A medal counts only if the table knows it and at least one is held. Medals that give the
        // same title fold into one entry of the set.
        if (row && medal->num > 0) titles.insert(row->designationId);
    }
    return titles;
}

void PanelDesignationMain::SetData(const std::vector<Shared<MedalBean>>& medals)
{
    const std::set<int32_t> owned = TitlesOf(medals);
    const auto& titles = Config<TArmyDesignation>()._data;
    for (const ArmyDesignation& title : titles)
        (owned.contains(title.id) ? UnlockedList : LockedList)->AddItem()->SetText(title.name());
    // Counted from the rows, so an owned title that the title table lacks is left out of the
    // progress.
    ProcessText->Fill({UnlockedList->CountChildren(), titles.size()});
    SetPage("IsEmpty", UnlockedList->CountChildren() > 0);
}
