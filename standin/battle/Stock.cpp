/*
 * Takes prices from a player and gives him goods, across three stores: the money of the battle,
 * the depots of his cities and the purse of his role. Pay checks money and depots before it
 * touches anything, then lets the purse pay, and takes the rest only after that. Give sorts goods
 * into the same three stores. DepotsOf sets the order of the cities for both.
 */
#include "standin/battle/Battle.h"

#include "protocol/messages/ls/login.h"
#include "standin/world/Refusals.h"

#include <algorithm>
#include <limits>

// What a player pays with: his purse, the money of this battle, and what lies in his cities. First gives the city where
// he pays, then the capital.

namespace standin {

using namespace qv;

// The place and the capital turn up again among the units. Without the check for duplicates,
// StockOf would count their goods twice.
static std::vector<Depot*> DepotsOf(const Player& player, const MapObjId& place = {})
{
    std::vector<Depot*> depots;
    const auto add = [&](const MapObjId& id) {
        Depot* depot = id.owner == player.roleId ? player.field.land.DepotAt(id) : nullptr;
        if (depot && !std::ranges::count(depots, depot)) depots.push_back(depot);
    };
    add(place);
    add(player.side.city);
    for (const Unit& unit : player.field.Units())
        if (unit.depot) add(unit.state.id);
    return depots;
}

Purse::Goods StockOf(const Player& player)
{
    Purse::Goods all;
    // Goods that cities produce are listed even when there are none of them.
    for (const int32_t id : Depot::Grown)
        all[id] = 0;
    for (const Depot* depot : DepotsOf(player))
        for (const auto& [id, count] : depot->goods)
            all[id] += count;
    return all;
}

static void AddMoney(Player& player, int32_t more)
{
    if (more == 0) return;
    constexpr int64_t Most = std::numeric_limits<int32_t>::max();
    // Added in 64 bits and cut at the limit: 2147483000 and 1000 more give 2147483647 instead of
    // an overflow.
    player.staff.money = static_cast<int32_t>(std::min(Most, int64_t{player.staff.money} + more));
    player.Tell<SynRoleInfoDynamic>({.infos = {{SynRoleInfoDynamic::Money, player.staff.money}}});
}

// Gems make up for missing crystals, one for one, as the question about the price says.
static void ExchangeCrystals(const Purse& purse, Purse::Goods& cost)
{
    const auto crystals = cost.find(GT_CRYSTAL);
    const int32_t lacking = crystals == cost.end() ? 0 : crystals->second - purse.Count(GT_CRYSTAL);
    if (lacking <= 0) return;
    // For a price of 100 crystals with 70 in the purse, 70 remain and 30 diamonds are added.
    // Whether there are enough diamonds is left to the purse's own Pay.
    crystals->second -= lacking;
    cost[GT_DIAMOND] += lacking;
}

// Returns 0, or the reason for a refusal. A refusal found here comes before anything is taken.
int32_t Pay(Player& player, const Purse::Goods& cost, const MapObjId& place)
{
    Purse::Goods stock = StockOf(player), fromPurse = cost;
    // Money is taken out of the list, so the purse is not charged for it.
    const auto price = fromPurse.extract(GT_MONEY);
    const int32_t money = price.empty() ? 0 : price.mapped();
    if (money < 0 || money > player.staff.money) return LackMoney;
    for (const auto& [id, count] : cost) {
        if (!Depot::Holds(id)) continue;
        if (count < 0 || stock[id] < count) return LackGoods;
        fromPurse.erase(id);
    }
    ExchangeCrystals(player.role.purse, fromPurse);
    // The last step that can refuse, so it stands before the money and the depots are touched.
    if (const int32_t refusal = Pay(player.role, fromPurse)) return refusal;
    AddMoney(player, -money);
    // Records the price as asked, before crystals were exchanged.
    for (const auto& [id, count] : cost)
        player.staff.spent[id] += count;
    // count is a copy that shrinks from depot to depot: of 50, the first gives its 30, the second
    // 20, and the rest are asked for 0.
    for (auto [id, count] : cost)
        if (Depot::Holds(id))
            for (Depot* depot : DepotsOf(player, place))
                count -= depot->Take(id, count);
    return 0;
}

// Goods for depots all go to the first one: the given place, else the capital, else any city of
// his. A player without a depot doesn't get them.
void Give(Player& player, const Purse::Goods& goods, const MapObjId& place)
{
    const std::vector<Depot*> depots = DepotsOf(player, place);
    Purse::Goods forPurse;
    for (const auto& [id, count] : goods)
        if (id == GT_MONEY)
            AddMoney(player, std::max(count, 0));
        else if (!Depot::Holds(id))
            forPurse[id] += count;
        else if (!depots.empty())
            depots.front()->goods[id] += count;
    Give(player.role, forPurse);
}

}
