#pragma once

#include "config/tables/goods.h"
#include "config/tables/officer.h"
#include "protocol/messages/common/lobby.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "standin/world/Published.h"
#include "standin/world/Role.h"

#include <set>

namespace standin {

// Who owns which officer. An officer is an item of the purse like any other, so whatever gives goods can give officers:
//
//     Give(role, {{Officers::ItemOf(102), 1}});
//     reply.drawRewardList = officers.Give(role, drawn); // where the player sees what became of them
class Officers {
public:
    using Reward = qvio::Shared<qv::DrawRewardBean>;

    explicit Officers(const Published& content);

    static int32_t ItemOf(int32_t officer) { return FirstItem + officer; }
    static bool Owns(const Role& role, int32_t officer) { return role.purse.Count(ItemOf(officer)) > 0; }
    std::vector<qvio::Shared<qv::OfficerInfo>> Of(Role& role) const;
    // With experience they reach the levels of their kind.
    static void Train(Role& role, const std::set<int32_t>& officers, int32_t experience);
    // By officer, also of those that the role has not unlocked.
    qvio::Map<int32_t, int32_t> FragmentsOf(const Role& role) const;
    // None for what nobody can have.
    const qv::OfficerInfoNew* Find(int32_t officer) const { return rows.Get(officer); }
    // Has he all fragments of an officer who isn't his yet?
    bool CanUnlockOne(const Role& role) const;
    // Pays an officer with his fragments. Gives 0, or why not.
    int32_t Unlock(Role& role, int32_t officer) const;
    // Tells what came, and whether it has turned into fragments.
    std::vector<Reward> Give(Role& role, const std::vector<Purse::Goods::value_type>& goods) const;

private:
    static constexpr int32_t FirstItem = 18000;

    // An officer whom the role has already turns into fragments; all else stays what it is.
    Purse::Goods::value_type WorthOf(const Role& role, const Purse::Goods::value_type& goods) const;

    qv::TOfficerInfoNew rows;
    qv::TOfficerLevelNew levels;
    qv::TOfficerStarLv stars;
    qv::TOfficerReturn returns;
};

}
