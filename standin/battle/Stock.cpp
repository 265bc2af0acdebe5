#include "standin/battle/Battle.h"
#include "standin/world/Refusals.h"

// What a player pays with: his purse, and what lies in his cities. The capital gives first.

namespace standin {

using namespace qv;

static std::vector<Depot*> DepotsOf(const Player& player)
{
    std::vector<Depot*> depots;
    if (Depot* capital = player.field.land.DepotAt(player.side.city)) depots.push_back(capital);
    for (const Unit& unit : player.field.Units())
        if (unit.depot && unit.state.id.owner == player.roleId && unit.state.id != player.side.city)
            depots.push_back(player.field.land.DepotAt(unit.state.id));
    return depots;
}

Purse::Goods StockOf(const Player& player)
{
    Purse::Goods all;
    for (const int32_t id : Depot::Grown)
        all[id] = 0;
    for (const Depot* depot : DepotsOf(player))
        for (const auto& [id, count] : depot->goods)
            all[id] += count;
    return all;
}

int32_t Pay(Player& player, const Purse::Goods& cost)
{
    Purse::Goods stock = StockOf(player), fromPurse;
    for (const auto& [id, count] : cost)
        if (!Depot::Holds(id))
            fromPurse[id] = count;
        else if (count < 0 || stock[id] < count)
            return LackGoods;
    if (const int32_t refusal = Pay(player.role, fromPurse)) return refusal;
    for (auto [id, count] : cost)
        if (Depot::Holds(id))
            for (Depot* depot : DepotsOf(player))
                count -= depot->Take(id, count);
    return 0;
}

void Give(Player& player, const Purse::Goods& goods)
{
    const std::vector<Depot*> depots = DepotsOf(player);
    Purse::Goods forPurse;
    for (const auto& [id, count] : goods)
        if (!Depot::Holds(id))
            forPurse[id] += count;
        else if (!depots.empty())
            depots.front()->goods[id] += count;
    Give(player.role, forPurse);
}

}
