#include "protocol/messages/ls/supply.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Depot.h"

#include <algorithm>

// Cities and ships supply the troops around them.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

constexpr float Reach = 500; // of a city's trucks

// Nobody eats here, but all begin hungry.
struct Supplied {
    qvio::Map<MapObjId, bool> armies;
    bool servesAllies = true, dropsForAllies = true;
};

static Shared<ArmySupplyBean> Describe(const EnterAttr& army, const CombatWeaponInfo& weapon, bool isFull)
{
    // Some have nearly nothing left.
    const int32_t part = isFull ? 1 : army.id.instance % 3 == 0 ? 8 : 2;
    return Share(ArmySupplyBean{.id = army.id,
                                .weaponType = weapon.id,
                                ._name = army._name,
                                ._roleName = army._pName,
                                .food = weapon.maxFood / part,
                                .maxfood = weapon.maxFood,
                                .bullet = weapon.maxBullet / part,
                                .maxbullet = weapon.maxBullet,
                                .fuel = weapon.maxFuel / part,
                                .maxfuel = weapon.maxFuel,
                                .armyLevel = army.level});
}

static const BattleFeature supplies([](BattleServer& server) {
    server.On<SupplyListReq>([&server](const auto& request, Player& player, Peer& client) {
        const auto* source = player.field.Find(request.id);
        if (!source) return;
        auto& goods = player.battle.Kept<Depots>()[player.roleId].goods;
        const auto& supplied = player.role.Kept<Supplied>();
        SupplyListRes::Data list{.id = request.id,
                                 .food = goods[GT_FOOD],
                                 .bullet = goods[GT_BULLET],
                                 .fuel = goods[GT_FUEL],
                                 .aliesAutoSwitch = supplied.servesAllies};
        for (const auto& unit : player.field.Units()) {
            const EnterAttr& army = unit.state;
            const float away = Distance(army.curpos, source->state.curpos);
            if (army.objAttr.speed <= 0 || away > Reach || player.field.diplomacy.AreFoes(player.roleId, army.id.owner))
                continue;
            (army.id.owner == player.roleId ? list.myList : list.alliesList)
                .push_back(
                    Describe(army, *server.weapons.Get(army.objAttr.weaType), supplied.armies.contains(army.id)));
        }
        client.Send<SupplyListRes>(list);
    });
    server.On<SupplySwitchReq>([](const auto& request, Player& player, Peer& client) {
        auto& supplied = player.role.Kept<Supplied>();
        supplied.servesAllies = request.autotoggle;
        supplied.dropsForAllies = request.airdropToggle;
        client.Send<SupplySwitchRes>(
            {.id = request.id, .autotoggle = request.autotoggle, .airdropToggle = request.airdropToggle});
    });
    server.On<MultiSupplyReq>([&server](const auto& order, Player& player, Peer&) {
        auto& goods = player.battle.Kept<Depots>()[player.roleId].goods;
        for (const MapObjId& id : order.armyList) {
            const auto* unit = player.field.Find(id);
            if (!unit || !player.role.Kept<Supplied>().armies.insert(id, true)) continue;
            const auto before = Describe(unit->state, *server.weapons.Get(unit->state.objAttr.weaType), false);
            const auto take = [&goods](int32_t type, int32_t count) { goods[type] = std::max(0, goods[type] - count); };
            take(GT_FOOD, before->maxfood - before->food);
            take(GT_BULLET, before->maxbullet - before->bullet);
            take(GT_FUEL, before->maxfuel - before->fuel);
        }
    });
    // The troops around the other city get what they need.
    server.On<StartSpecialSupplyReq>([](const auto& order, Player& player, Peer&) {
        const auto* target = player.field.Find(order.dstId);
        if (!target) return;
        for (const auto& unit : player.field.Units()) {
            if (unit.state.id.owner == player.roleId && Distance(unit.state.curpos, target->state.curpos) < Reach)
                player.role.Kept<Supplied>().armies[unit.state.id] = true;
        }
    });
});

}
