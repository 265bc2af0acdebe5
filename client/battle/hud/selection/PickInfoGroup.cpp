/*
 * Sorts a mixed selection into the cards of the multiple choice list, by weapon type and relation
 * to the player.
 */
#include "client/battle/hud/selection/PickInfoGroup.h"

#include "client/battle/objects/DiplomacyManager.h"

#include <algorithm>
#include <utility>

static int RankOf(DiplomacyType relation)
{
    // Those who surrendered share the enemies' rank of 5; the other relations rank by their own
    // value.
    const bool isEnemy = relation == DiplomacyType::Enemy || relation == DiplomacyType::Surrender;
    return isEnemy ? 5 : static_cast<int>(relation);
}

std::vector<PickInfoGroup> PickInfoGroup::Of(const std::vector<PickInfo>& selections)
{
    std::vector<PickInfoGroup> groups;
    for (const PickInfo& pick : selections) {
        // A pick with the default id stands for no object and gets no card.
        if (pick._id == MapObjId()) continue;
        const DiplomacyType relation = pick.GetDiplomacy();
        const auto known = std::ranges::find_if(groups, [&](const PickInfoGroup& group) {
            return group.weaponType == pick._weaponType && group.diplomacy == relation;
        });
        if (known != groups.end())
            known->pis.push_back(pick);
        else
            groups.push_back({relation, pick._weaponType, {pick}});
    }
    if (groups.size() == 1) {
        // Moved out first, because clearing the list would destroy the picks that are read below.
        // Three tanks of one type thus give three cards, while three tanks and two guns give two.
        const PickInfoGroup all = std::move(groups.front());
        groups.clear();
        for (const PickInfo& pick : all.pis)
            groups.push_back({all.diplomacy, all.weaponType, {pick}, false});
    }
    // Each kind keeps its place, whichever troop was selected first.
    std::ranges::stable_sort(
        groups, {}, [](const PickInfoGroup& group) { return std::pair(RankOf(group.diplomacy), group.weaponType); });
    return groups;
}
