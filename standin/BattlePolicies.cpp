/*
 * Tells the client which policies it has and carries them out. A policy costs points and then
 * cools down; both are kept in the player's staff, next to the end of the air cover. The answers
 * for the list, the check and the use all go by SecondsLeft, so they agree on when a policy is
 * ready.
 */
#include "config/tables/Lists.h"
#include "config/tables/policy.h"
#include "protocol/messages/client/effect.h"
#include "protocol/messages/ls/buff.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/policy.h"
#include "standin/BattleServer.h"
#include "standin/Now.h"

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;

// Result codes.
enum Refusal { Ready = 0, NotReady = 1101, TooFewPoints = 1102 };
// What each policy does.
enum PolicyId { Barrage = 1, AirCover, WarBonds, Paratroopers };

constexpr int ShellDamage = 150;
constexpr int Bonds = 1000;
constexpr int64_t CoverLasts = 300'000; // milliseconds
constexpr int64_t ForEver = std::numeric_limits<int64_t>::max();

static int64_t SecondsLeft(Staff& staff, int32_t policy)
{
    // readyAt is in seconds and Now in milliseconds. With readyAt 1030 and Now 1000000, 30 are
    // left; a time already past gives 0.
    return std::max<int64_t>(staff.readyAt[policy] - Now() / 1000, 0);
}

static void TellBuffs(const Staff& staff, Peer& client)
{
    BattlefieldBuffListRep::Data buffs{.buffIds = {Share(BattlefieldBuffInfo{.buffId = 3, .layer = 1})}};
    // Buff 1 is listed while the cover lasts. Its start is not stored but reckoned back from its
    // end.
    if (staff.coverEnds > Now())
        buffs.buffIds.push_back(Share(BattlefieldBuffInfo{
            .buffId = 1, .endTime = staff.coverEnds, .layer = 1, .startTime = staff.coverEnds - CoverLasts}));
    client.Send<BattlefieldBuffListRep>(buffs);
}

void BattleServer::AnswerPolicies(Answers& answers)
{
    const auto policies = std::make_shared<const TPolicy>(content.ReadTable<TPolicy>("tpolicy"));
    On<UpdatePolicyMapReq>(answers, [policies](const auto&, Player& player, Peer& client) {
        UpdatePolicyMapRep::Data reply;
        // lastUseTime carries the seconds still to wait, not a moment in the past.
        for (const Policy& policy : policies->_data)
            reply.policyMap[policy.id] = Share(LCPolicyBean{
                .policyId = policy.id, .time = ForEver, .lastUseTime = SecondsLeft(player.staff, policy.id)});
        client.Send<UpdatePolicyMapRep>(reply);
    });
    On<CheckPolicyUsabilityReq>(answers, [policies](const auto& request, Player& player, Peer& client) {
        const Policy* policy = policies->Get(request.id);
        const bool isReady = policy && SecondsLeft(player.staff, request.id) == 0;
        const bool isPaid = policy && policy->battleCostPoint <= player.staff.policyPoints;
        // An unknown policy counts as not ready. When both the time and the points are wanting,
        // the time is named.
        client.Send<CheckPolicyUsabilityRep>({.usability = !isReady ? NotReady : !isPaid ? TooFewPoints : Ready});
    });
    On<ApplyPolicyReq>(answers, [this, policies](const auto& request, Player& player, Peer& client) {
        const Policy* policy = policies->Get(request.id);
        Staff& staff = player.staff;
        // The same conditions as in the check, tested again since the client may ask for the use
        // directly. A refusal sends nothing.
        if (!policy || SecondsLeft(staff, policy->id) > 0 || policy->battleCostPoint > staff.policyPoints) return;
        // Points and cooling are settled before the effect, so a policy without a case below costs
        // them too.
        staff.policyPoints -= policy->battleCostPoint;
        staff.readyAt[policy->id] = Now() / 1000 + policy->coolingTime;
        client.Send<NotifyCurrPolicyPoint>({.currPolicyPoint = staff.policyPoints});
        switch (policy->id) {
        case Barrage:
            return player.field.Bombard(player.side, request.position, static_cast<float>(policy->circleRadius),
                                        ShellDamage);
        case AirCover:
            player.field.Renew(request.mapObjId);
            // Must be set before TellBuffs, which reads it to decide whether the cover is listed.
            staff.coverEnds = Now() + CoverLasts;
            TellBuffs(staff, client);
            return client.Send<PolicyShowEffectRes>({.targetId = {request.mapObjId}, .policyId = policy->id});
        case WarBonds:
            return player.role.purse.Add({{GT_MONEY, Bonds}});
        case Paratroopers:
            // The first number of the list names the weapon to drop, so the policy's row must have
            // one that the weapon table knows.
            return player.field.Drop(player.side, *weapons.Get(config::ReadInts(policy->_addArmyParam, ',').at(0)),
                                     request.position);
        default:
            return;
        }
    });
    On<BattlefieldBuffListReq>(answers,
                               [](const auto&, Player& player, Peer& client) { TellBuffs(player.staff, client); });
}

}
