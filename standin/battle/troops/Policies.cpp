/*
 * Lets a player use policies in a battle, and buy and use the cards that give him points for them.
 * A policy costs points and then has to cool down; both are kept in the Staff, as is the end of
 * the cover. CheckPolicyUsabilityReq tells in advance whether a policy would work, and
 * ApplyPolicyReq tests again before it takes the points and chooses one of four effects: troops
 * dropped, a bombardment, money, or cover for a city. The cover ends through a check that runs
 * each second.
 */
#include "config/tables/Lists.h"
#include "config/tables/policy.h"
#include "config/tables/shop.h"
#include "protocol/messages/client/effect.h"
#include "protocol/messages/ls/buff.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/policy.h"
#include "standin/battle/BattleServer.h"
#include "standin/goods/KnownPolicies.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

// Result codes.
enum Readiness { Ready = 0, NotReady = 1101, TooFewPoints = 1102 };
// A policy that costs 3 points does 150 damage or brings 3000 of money.
constexpr int ShellDamage = 50, Bonds = 1000; // for each point that the policy costs
constexpr int MostPoints = 10;
constexpr int64_t CoverLasts = 300'000; // milliseconds
constexpr int64_t ForEver = std::numeric_limits<int64_t>::max();

// Here readyAt is in seconds and Now() in milliseconds, hence the division. A policy that wasn't
// used yet gets an entry of 0 from the lookup and so is ready, which is also why the Staff can't
// be const.
static int64_t SecondsLeft(Staff& staff, int32_t policy)
{
    return std::max<int64_t>(staff.readyAt[policy] - Now() / 1000, 0);
}

static void TellBuffs(const Player& player)
{
    // The message has the whole list, so a cover that is over is simply left out of it. Its start
    // is worked out from its end, which holds as long as each cover lasts exactly CoverLasts.
    const int64_t coverEnds = player.staff.coverEnds;
    BattlefieldBuffListRep::Data buffs{.buffIds = {Share(BattlefieldBuffInfo{.buffId = 3, .layer = 1})}};
    if (coverEnds > Now())
        buffs.buffIds.push_back(Share(
            BattlefieldBuffInfo{.buffId = 1, .endTime = coverEnds, .layer = 1, .startTime = coverEnds - CoverLasts}));
    player.Tell<BattlefieldBuffListRep>(buffs);
}

// The client shows a buff until it is told of others.
static void EndCover(Player& player)
{
    int64_t& ends = player.staff.coverEnds;
    // Zero means that there is no cover. Setting it back makes sure that the end is told once and
    // not again each second.
    if (ends == 0 || ends > Now()) return;
    ends = 0;
    TellBuffs(player);
}

static void CoverCity(Player& player, const MapObjId& city)
{
    for (const Unit& unit : player.field.Units()) {
        // The city is matched by its id alone, so it may be an ally's, but of the buildings around
        // it just the player's own are covered. Ruins and whatever is still being built are passed
        // over.
        const bool isItsBuilding = BranchOf(unit.state) == Branch::Building && unit.state.id.owner == player.roleId &&
                                   player.field.land.CityOf(unit) == city;
        if ((unit.state.id != city && !isItsBuilding) || Has(unit.state, MapObjState::RUIN) ||
            Has(unit.state, MapObjState::Buiding))
            continue;
        player.field.Renew(unit.state.id);
        player.field.Help(unit.state.id, CoverLasts / 1000.f);
    }
}

// It would help a foe, or watch over ruins, or over a city that somebody has taken meanwhile.
static bool IsInVain(const Player& player, const MapObjId& target)
{
    if (target == MapObjId()) return false; // a circle, or the player himself
    const Unit* city = player.field.Find(target);
    return !city || Has(city->state, MapObjState::RUIN) || player.field.diplomacy.AreFoes(player.roleId, target.owner);
}

static bool HitsShieldAlone(const Player& player, const Policy& policy, const Vector2D& place)
{
    // Troops that are dropped pass a shield, and so do policies without a circle; for those the
    // shield isn't looked up at all.
    return policy._rangeType == "circle" && policy.addArmyFlag != 1 &&
           player.field.fights.IsShielded(player.side, place, static_cast<float>(policy.circleRadius));
}

static const BattleFeature policies([](BattleServer& server) {
    const auto policies = std::make_shared<const TPolicy>(server.content.ReadTable<TPolicy>("tpolicy"));
    server.On<UpdatePolicyMapReq>([](const auto&, Player& player, Peer& client) {
        UpdatePolicyMapRep::Data reply;
        // Despite its name, lastUseTime carries the seconds until the policy can be used again.
        for (const int32_t policy : player.role.Kept<KnownPolicies>().ids)
            reply.policyMap[policy] = Share(
                LCPolicyBean{.policyId = policy, .time = ForEver, .lastUseTime = SecondsLeft(player.staff, policy)});
        // Comes second, so a policy that is known both for good and for a time is shown with its
        // time.
        for (const auto& [policy, until] : player.role.Kept<KnownPolicies>().ForATime())
            reply.policyMap[policy] = Share(LCPolicyBean{
                .policyId = policy, .timeType = 1, .time = until, .lastUseTime = SecondsLeft(player.staff, policy)});
        client.Send<UpdatePolicyMapRep>(reply);
    });
    server.On<CheckPolicyUsabilityReq>([policies](const auto& request, Player& player, Peer& client) {
        const Policy* policy = policies->Get(request.id);
        // An id without a row counts as not ready, and SecondsLeft isn't called for it, so it
        // leaves no entry in readyAt.
        const bool isReady = policy && SecondsLeft(player.staff, request.id) == 0;
        const bool isPaid = policy && policy->battleCostPoint <= player.staff.policyPoints;
        const bool isShielded = policy && HitsShieldAlone(player, *policy, request.position);
        // The same order as in ApplyPolicyReq, so that both name the same reason when several
        // apply. Whether the player knows the policy is tested there and not here.
        const int32_t refusal = IsInVain(player, request.mapObjId) ? int32_t{NotUsable}
                                : isShielded                       ? int32_t{IsShielded}
                                : !isReady                         ? NotReady
                                : !isPaid                          ? TooFewPoints
                                                                   : Ready;
        client.Send<CheckPolicyUsabilityRep>({.usability = refusal});
    });
    server.On<ApplyPolicyReq>([&server, policies](const auto& request, Player& player, Peer& client) {
        const Policy* policy = policies->Get(request.id);
        Staff& staff = player.staff;
        auto& known = player.role.Kept<KnownPolicies>();
        if (!policy || !(known.ids.contains(policy->id) || known.ForATime().contains(policy->id)) ||
            IsInVain(player, request.mapObjId))
            return Refuse<ApplyPolicyReq>(client, NotUsable);
        if (HitsShieldAlone(player, *policy, request.position)) return Refuse<ApplyPolicyReq>(client, IsShielded);
        if (SecondsLeft(staff, policy->id) > 0) return Refuse<ApplyPolicyReq>(client, NotReady);
        if (policy->battleCostPoint > staff.policyPoints) return Refuse<ApplyPolicyReq>(client, TooFewPoints);
        // Points, count and waiting time are settled before the effects, because three of the four
        // return at once and would skip whatever stood below them.
        staff.policyPoints -= policy->battleCostPoint;
        Count(player, DeedKind::UsePolicy, policy->id);
        // In seconds, as SecondsLeft expects it.
        staff.readyAt[policy->id] = Now() / 1000 + policy->coolingTime;
        client.Send<NotifyCurrPolicyPoint>({.currPolicyPoint = staff.policyPoints});
        // Must be asked before the range, since a policy that brings troops may have a circle too
        // and would bombard the place instead. The first number of the parameter says what is
        // dropped, so the row has to have one.
        if (policy->addArmyFlag == 1)
            return player.field.Drop(player.side, config::ReadInts(policy->_addArmyParam, ',').at(0), request.position);
        if (policy->_rangeType == "circle")
            return player.field.fights.Bombard(player.side, request.position, static_cast<float>(policy->circleRadius),
                                               ShellDamage * policy->battleCostPoint);
        if (policy->_rangeType == "single") return Give(player, {{GT_MONEY, Bonds * policy->battleCostPoint}});
        // Whatever is left covers a city. A second cover starts the 300 seconds anew and doesn't
        // add to the first.
        CoverCity(player, request.mapObjId);
        staff.coverEnds = Now() + CoverLasts;
        TellBuffs(player);
        client.Send<PolicyShowEffectRes>({.targetId = {request.mapObjId}, .policyId = policy->id});
    });
    const auto shop = std::make_shared<const TLobbyShop>(server.content.ReadTable<TLobbyShop>("tlobby_shop"));
    server.On<CheckPolicyItemReq>([shop](const auto& request, Player& player, Peer& client) {
        static const std::map<int32_t, int32_t> points{{8086, 1}, {8087, 3}, {8088, MostPoints}};
        int32_t& now = player.staff.policyPoints;
        const auto card = points.find(request.goodsId);
        // With diamonds a card is bought and put with the player's goods; it gives its points when
        // a later request uses it. An id that isn't a card changes nothing and just gets the
        // numbers.
        if (card != points.end() && request.diamond) {
            if (Pay(player, {{GT_DIAMOND, shop->Get(card->first)->originalPrice}}) == 0)
                Give(player, {{card->first, 1}});
        } else if (card != points.end()) {
            // Refused before the card is taken, so none is wasted. At 8 of 10 points a card for 3
            // is refused and one for 1 makes 9, while the largest is let through and fills up to
            // 10.
            if (now >= MostPoints) return Refuse<CheckPolicyItemReq>(client, PointsAreFull);
            // The largest promises no number.
            if (card->second < MostPoints && now + card->second > MostPoints)
                return Refuse<CheckPolicyItemReq>(client, FewerPointsFit);
            // When there is no such card to take, the points stay as they are and the reply shows
            // them unchanged.
            if (Pay(player, {{card->first, 1}}) == 0) now = std::min(MostPoints, now + card->second);
        }
        CheckPolicyItemRep::Data reply{.policyNum = now, .maxPolicyNum = MostPoints};
        for (const auto& [card, more] : points)
            reply.goodsMap[card] = player.role.purse.Count(card);
        client.Send<CheckPolicyItemRep>(reply);
    });
    server.On<BattlefieldBuffListReq>([](const auto&, const Player& player, Peer&) { TellBuffs(player); });
    server.EachSecond(EndCover);
});

}
