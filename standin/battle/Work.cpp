/*
 * Starts, pays for, hastens and stops what takes time on a battlefield. The orders arrive as
 * messages; where one has a price, its handler checks first, pays next and starts the work last,
 * so that a refusal costs nothing. The price is handed over with the work, which is how stopping
 * it can give something back to whoever has paid. Repairs also begin without an order, looked for
 * once a second for a player who has chosen so. StoppedRepairs links the two: cancelling a repair
 * writes to it, and the automatic repairs read it.
 */
#include "config/tables/building.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/quick.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Prices.h"
#include "standin/world/BattleSettings.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// What the player has done that takes its time: special behaviours, captures, and work on buildings.

namespace standin {

using namespace qv;

constexpr float ForFree = 60; // seconds: what takes no longer costs nothing

// Works on a copy, so the list of what was paid stays as it is. Whole amounts round down: 5 comes
// back as 2, and 1 as nothing.
static Purse::Goods HalfOf(Purse::Goods goods)
{
    for (auto& [id, count] : goods)
        count /= 2;
    return goods;
}

// The cost of one repair is cut to a whole number before it is multiplied, so several cost exactly
// as much as the same number bought singly: 12.5 counts as 12, and three cost 36. Without a row
// for this battle the price is 0.
static Purse::Goods PriceOfRepairs(const TInitGConfig& rules, const Player& player, int32_t repairs = 1)
{
    const InitGConfig* rule = rules.Get(player.battle.row.id);
    return {{GT_MONEY, repairs * static_cast<int32_t>(rule ? rule->eRepairHp * rule->eRepairCost : 0)}};
}

static bool IsFiredAt(const Battlefield& field, const MapObjId& building)
{
    return std::ranges::any_of(field.Units(), [&](const Unit& unit) {
        // A target alone isn't enough: a unit that has the building as its target but isn't
        // attacking doesn't hold up the repair.
        return unit.target == building && Has(unit.state, MapObjState::ATTACK);
    });
}

// Buildings whose repair the player has stopped stay as they are until they are hit again: with how many hit points.
struct StoppedRepairs : qvio::Map<MapObjId, int32_t> {};

// Who has chosen so needn't repair his buildings himself: each is whole after one work, or as good as he can pay for.
// Facilities wait for engineers, and what is being repaired doesn't fire: foes come first.
static void RepairByItself(Player& player, const TInitGConfig& rules)
{
    // Without a value the setting counts as off.
    const int32_t* chosen = player.role.Kept<BattleSettings>().values.Get(EBattleSettingType::AutoRepair);
    if (!chosen || *chosen != 1) return;
    const StoppedRepairs& stopped = player.Kept<StoppedRepairs>();
    for (const Unit& unit : player.field.Units()) {
        const EnterAttr& building = unit.state;
        const bool isOwn = building.id.owner == player.roleId && BranchOf(building) != Branch::Facility;
        if (!isOwn || !player.field.works.CanWorkOn(player.side, building.id, MapObjState::Repairing)) continue;
        // Stopped at 500 hit points, a building is passed over while it has 500. With 480 the note
        // no longer holds it back.
        const int32_t* left = stopped.Get(building.id);
        if (left && *left == building.objAttr.curHp) continue;
        if (IsFiredAt(player.field, building.id) || player.field.fights.HasFoeInReach(unit)) continue;
        // Tries the full number and goes down by one at each refusal, until a payment goes
        // through. With 250 money, 100 a repair and 5 repairs to do, 5, 4 and 3 are refused and 2
        // are paid. At 0 nothing has been paid, so nothing begins.
        int32_t repairs = player.field.works.CountRepairs(building);
        while (repairs > 0 && Pay(player, PriceOfRepairs(rules, player, repairs)) != 0)
            repairs--;
        if (repairs == 0) continue;
        player.field.works.Repair(player.side, building.id, repairs, PriceOfRepairs(rules, player, repairs));
    }
}

// Engineers wait until an upgrade is done.
static bool CanRepair(const Player& player, const StartRepairReq::Data& order)
{
    // With engineers, an own building may be chosen while it is still being upgraded, as long as
    // it lacks hit points. Everything else goes by the same rule as a repair without engineers.
    const Unit* building = player.field.Find(order.targetId);
    if (order.armyId != MapObjId() && building && building->state.id.owner == player.roleId &&
        Has(building->state, MapObjState::Leveluping))
        return building->state.objAttr.curHp < building->state.objAttr.maxHp;
    return player.field.works.CanWorkOn(player.side, order.targetId, MapObjState::Repairing);
}

static const BattleFeature work([](BattleServer& server) {
    // Read once. The handlers that need it copy the pointer, which keeps the table alive after
    // this function has returned.
    const auto rules = std::make_shared<const TInitGConfig>(server.content.ReadTable<TInitGConfig>("tinit_g_config"));
    server.On<ArmySpecialBehavior>([](const auto& order, Player& player, Peer& client) {
        if (player.field.bases.IsFarFromShore(order.srcid)) return Refuse<ArmySpecialBehavior>(client, NoShore);
        if (!player.field.bases.Embark(player.side, order.srcid))
            return Refuse<ArmySpecialBehavior>(client, NobodyAboard);
        if (!player.field.bases.CanPutDown(player.side, order.srcid, order.targetPos))
            return Refuse<ArmySpecialBehavior>(client, NoShore);
        if (player.field.behaviours.IsOutOfRange(player.side, order.srcid, order.behavior, order.targetPos))
            return Refuse<ArmySpecialBehavior>(client, OutOfRange);
        // Other behaviours aren't held off by a shield over the target.
        if (order.behavior == MapObjState::SpecialBehavior2 &&
            player.field.fights.IsShielded(player.side, order.targetPos, Fights::ShellsHit))
            return Refuse<ArmySpecialBehavior>(client, IsShielded);
        player.field.behaviours.Begin(player.side, order.srcid, order.behavior, order.targetPos);
    });
    server.On<ArmyCancelSpecialBehavior>(
        [](const auto& order, Player& player, Peer&) { player.field.behaviours.End(player.side, order.srcid); });
    server.On<EnterReq>([](const auto& order, Player& player, Peer& client) {
        if (player.field.bases.IsFarFromShore(order.srcid)) return Refuse<EnterReq>(client, NoShore);
        player.field.marches.GoTo(player.side, order.srcid, Marches::Enter, order.dstid);
    });
    server.On<DissolveObjectReq>([](const auto& order, Player& player, Peer& client) {
        const auto isLoaded = [&player](const MapObjId& army) { return !player.field.bases.In(army).empty(); };
        // Looks at the whole selection before the first army goes, so a single loaded carrier
        // leaves all of them standing.
        if (std::ranges::any_of(order.choosedObjectsList, isLoaded))
            return Refuse<DissolveObjectReq>(client, CarriersAreLoaded);
        for (const MapObjId& army : order.choosedObjectsList)
            player.field.marches.Disband(player.side, army);
    });
    server.On<StartRepairReq>([rules](const auto& order, Player& player, Peer& client) {
        const Purse::Goods price = PriceOfRepairs(*rules, player);
        const bool isByEngineers = order.armyId != MapObjId();
        // Whether the repair is possible is settled before payment, so an impossible one takes no
        // money.
        const int32_t refusal = !CanRepair(player, order) ? int32_t{NotNow}
                                : isByEngineers           ? PayEngineers(player, order.armyId, price)
                                                          : Pay(player, price);
        if (refusal != 0) return Refuse<StartRepairReq>(client, refusal);
        if (!isByEngineers)
            return void(player.field.works.WorkOn(player.side, order.targetId, MapObjState::Repairing, price));
        // The engineers get the job together with what was paid for it.
        player.field.engineers.Assign(
            player.side,
            {.army = order.armyId, .type = FacilityWorkType::Repair, .facility = order.targetId, .paid = price},
            order.priority == 1);
    });
    // What isn't possible or affordable now is looked at again a second later.
    server.EachSecond([rules](Player& player) { RepairByItself(player, *rules); });
    server.On<DestroyBuildingReq>([](const auto& order, Player& player, Peer&) {
        player.field.works.WorkOn(player.side, order.targetId, MapObjState::Destroying);
    });
    server.On<DestroyFacilityReq>([](const auto& order, Player& player, Peer&) {
        player.field.works.WorkOn(player.side, order.buildId, MapObjState::Destroying);
    });
    server.On<StartPacifyReq>([](const auto& order, Player& player, Peer& client) {
        if (!player.field.works.CanWorkOn(player.side, order.targetId, MapObjState::Pacifying))
            return Refuse<StartPacifyReq>(client, NotUsable);
        // Relies on CanWorkOn having refused an id that has no unit.
        const Unit& ruins = *player.field.Find(order.targetId);
        if (player.field.fights.AreWatched(ruins)) return Refuse<StartPacifyReq>(client, FoesAround);
        const Purse::Goods price{
            {GT_MONEY, player.field.UnitLevels().PriceOfRestoring(ruins.state.objAttr.weaType, ruins.state.level)}};
        // Comes after the other checks because it takes the money. 0 means paid; anything else is
        // the reason why not.
        if (const int32_t refusal = Pay(player, price)) return Refuse<StartPacifyReq>(client, refusal);
        player.field.works.WorkOn(player.side, order.targetId, MapObjState::Pacifying, price);
    });
    // Not all that it has cost comes back, except for a repair: nobody is asked before that is stopped. It goes to who
    // has paid: another member, perhaps, for what an alliance owns.
    server.On<CancelProcessReq>([](const auto& order, Player& player, Peer& client) {
        const auto* building = player.field.Find(order.id);
        // Read before the work is given up, as that may change the state. Both the sum to return
        // and the note below depend on it.
        const bool isRepair = building && Has(building->state, MapObjState::Repairing);
        // It may have given way to something else since the player saw it.
        const bool goesOn = building && Has(building->state, order.type);
        const auto work = goesOn ? player.field.works.GiveUp(player.side, order.id) : std::nullopt;
        // 0 stands for no work. The next step reads the work, so no player may have that number.
        // Of 300 paid, a stopped repair returns 300 and other work 150.
        const auto payer = player.battle.players.find(work ? work->payer : 0);
        if (payer != player.battle.players.end())
            Give(payer->second, isRepair ? work->paid : HalfOf(work->paid), order.id);
        // Without this note the automatic repair would soon begin again.
        if (work && isRepair)
            player.Kept<StoppedRepairs>()[order.id] = player.field.Find(order.id)->state.objAttr.curHp;
        client.Send<CancelProcessRes>({.code = work ? 0 : int32_t{NotUsable}, .id = order.id});
    });
    // In crystals.
    const auto quickPrice = [rules](const Player& player, const MapObjId& id) {
        const auto* unit = player.field.Find(id);
        const auto* rule = rules->Get(player.battle.row.id);
        // 0 also means that there is nothing to hasten, so a caller must check for work itself. 59
        // seconds left are free; from 60 on the rule gives the price.
        if (!unit || !unit->work || !rule || unit->work->left < ForFree) return 0;
        return rule->QuickBuildPrice(static_cast<int32_t>(unit->work->left));
    };
    server.On<QuickProgressDiamondReq>([quickPrice](const auto& request, Player& player, Peer& client) {
        client.Send<QuickProgressDiamondRes>(
            {.id = request.id, .qucickFunction = request.qucickFunction, .diamond = quickPrice(player, request.id)});
    });
    server.On<QuickProgressReq>([quickPrice](const auto& request, Player& player, Peer& client) {
        const auto* unit = player.field.Find(request.id);
        // The owner must be the player himself, so work on what belongs to his alliance isn't
        // hastened here.
        const bool isPossible = unit && unit->work && request.id.owner == player.roleId;
        // The price is worked out anew, so the time left now counts and not what the player was
        // told before.
        const int32_t refusal =
            isPossible ? Pay(player, {{GT_CRYSTAL, quickPrice(player, request.id)}}) : int32_t{NotUsable};
        if (refusal == 0) player.field.works.Finish(player.side, request.id);
        client.Send<QuickProgressRes>({.retCode = refusal, .id = request.id, .qucickFunction = request.qucickFunction});
    });
});

}
