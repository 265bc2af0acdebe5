#include "protocol/messages/lobby/login.h"
#include "standin/world/Feature.h"

// The steps of the tutorial that a player has seen don't come again at the next login.

namespace standin {

using namespace qv;

struct GuideSteps {
    std::vector<int32_t> seen;
};

static const Feature guideSteps([](World& world) {
    world.On<LobbyGuideStepSaveReq>([](const auto& request, Role& role, Peer& client) {
        role.Kept<GuideSteps>().seen.push_back(request.step);
        client.Send<LobbyGuideStepSaveRes>({});
    });
    world.OnLogin([](Role& role, LobbyLoginRep::Data& reply) {
        for (const int32_t step : role.Kept<GuideSteps>().seen)
            reply.finishGuideIDs.insert(step);
    });
});

}
