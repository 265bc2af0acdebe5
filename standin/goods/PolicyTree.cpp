/*
 * Shows, teaches and resets the policies of a role. Those learned for good and those with an end
 * are kept apart in KnownPolicies, and the tree shows both together. Learning and resetting touch
 * the lasting ones alone, so policies for a time leave just by running out.
 */
#include "config/tables/policy.h"
#include "protocol/messages/lobby/policy.h"
#include "protocol/messages/ls/policy.h"
#include "standin/goods/KnownPolicies.h"
#include "standin/world/Feature.h"
#include "standin/world/Refusals.h"

// Learning policies.

namespace standin {

using namespace qv;
using qvio::Share;

constexpr int32_t PolicyResetPrice = 40; // diamonds

const std::map<int32_t, int64_t>& KnownPolicies::ForATime()
{
    // Nothing else removes them, so what has ended is thrown out at each look. An end that falls
    // on this very moment counts as over.
    std::erase_if(untils, [](const auto& each) { return each.second <= Now(); });
    return untils;
}

static const Feature policyTree([](World& world) {
    const auto policies = std::make_shared<const TPolicy>(world.content.ReadTable<TPolicy>("tpolicy"));
    world.On<LobbyShowPolicyTreeReq>([](const auto&, Role& role, Peer& client) {
        LobbyShowPolicyTreeRep::Data reply{.resetMoney = PolicyResetPrice, .initPolicyPoint = 8};
        for (const int32_t id : role.Kept<KnownPolicies>().ids)
            reply.knownPolicies.push_back(Share(LobbyPolicyBean{.policyId = id, .time = 1}));
        // timeType 1 marks those that end, and time is then the moment of the end, not what is
        // left.
        for (const auto& [id, until] : role.Kept<KnownPolicies>().ForATime())
            reply.knownPolicies.push_back(Share(LobbyPolicyBean{.policyId = id, .timeType = 1, .time = until}));
        client.Send<LobbyShowPolicyTreeRep>(reply);
    });
    world.On<LobbyLearnPolicyReq>([policies](const auto& request, Role& role, Peer& client) {
        // The table is asked first, so an unknown id never gets into the set. insert tells whether
        // it was new; an unknown policy and one already known get the same answer.
        const bool isNew =
            policies->Get(request.policyId) && role.Kept<KnownPolicies>().ids.insert(request.policyId).second;
        client.Send<LobbyLearnPolicyRep>(
            {.retCode = isNew ? LobbyLearnPolicyRep::SUCCESS : LobbyLearnPolicyRep::DUP_ID});
    });
    world.On<LobbyResetPolicyReq>([](const auto&, Role& role, Peer& client) {
        auto& learned = role.Kept<KnownPolicies>().ids;
        // With nothing learned the reset is refused before Pay, so no diamonds go for nothing.
        // Otherwise the three from the beginning go as well.
        const int32_t refusal = learned.empty() ? NotNow : Pay(role, {{GT_DIAMOND, PolicyResetPrice}});
        if (refusal == 0) learned.clear();
        client.Send<LobbyResetPolicyRep>({.retCode = refusal, .resetMoney = PolicyResetPrice});
    });
});

}
