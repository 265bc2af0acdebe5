/*
 * Lists the heads that cost achievement points, cheapest first, and counts how many of them the
 * given points open. The list's SetData works out everything from the config tables, and each item
 * only draws what it is handed.
 */
#include "client/profile/achievements/PanelPortraitUnlockMain.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/role.h"

#include <algorithm>

PANEL(PanelPortraitUnlockMain, nodes(GItemList, GProgressText));
PANEL(PanelPortraitUnlockItem, nodes(GIconLoader, GConsumeText), controllers(IsLocked));

void PanelPortraitUnlockMain::SetData(int32_t achievementPoints)
{
    struct Head {
        int32_t points, id;
    };
    std::vector<Head> heads;
    for (const LobbyAchievementHead& row : Config<TLobbyAchievementHead>()._data)
        if (row.achievementPoints > 0)
            for (const int32_t id : config::ReadInts(row.headIds(), '|'))
                heads.push_back({row.achievementPoints, id});
    // Stable, so heads of equal price keep the order of the table.
    std::ranges::stable_sort(heads, {}, &Head::points);

    // Reaching the price is enough: with 50 points and prices of 20, 50 and 80 the progress is 2
    // of 3.
    const auto isOpen = [achievementPoints](const Head& head) { return achievementPoints >= head.points; };
    GProgressText->Fill({std::ranges::count_if(heads, isOpen), heads.size()});
    SkeinTools::SetGListData<PanelPortraitUnlockItem>(GItemList, heads, [&](auto& item, const Head& head, int32_t) {
        // A head id without a row is still counted and listed, with an empty icon name.
        const auto* row = Config<TLobbyRoleHead>().Get(head.id);
        item.SetData(row ? row->name() : "", head.points, isOpen(head));
    });
}

void PanelPortraitUnlockItem::SetData(const std::string& head, int32_t achievementPoints, bool isUnlock)
{
    ShowIcon(GIconLoader, head);
    GConsumeText->SetText(std::to_string(achievementPoints));
    SetPage("IsLocked", isUnlock);
}
