/*
 * Lets the player end work on a building early, by paying crystals or by giving it up, each after
 * a question. FinishQuickly gets the price, and Offer shows it and sends the purchase once the
 * player agrees. Cancel finds the running process, chooses the question and sends the
 * cancellation. Both paths lead to OnAnswered, which asks for fresh building states and raises
 * OnChange. Cancel is static and works through the instance stored in OnCreate, so that must have
 * run first.
 */
#include "client/battle/construction/BuildingWork.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/ActorManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "protocol/messages/common/map_object.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/quick.h"

#include <algorithm>

Ref<BuildingWork> BuildingWork::_instance;

// Others may have asked for it too.
void BuildingWork::OnCreate()
{
    _instance = this;
    // Successful replies are handled by these listeners, which is why the reply callbacks passed
    // to Ask further down are empty.
    for (const int32_t reply : {QuickProgressRes::PROTOCOL_TYPE, CancelProcessRes::PROTOCOL_TYPE})
        SocketWorker::Listeners(reply).Add(this, [this](const qvio::Body&) { OnAnswered(); });
}

void BuildingWork::OnAnswered()
{
    ActorManager::Instance()->RequestBuildingStateUpdate();
    OnChange.Raise();
}

// --- Finishing it

static const char* QuestionFor(int32_t deed, bool isSubBuilding)
{
    // Must come before the chain below, which looks at the deed alone and would ask about
    // pacifying.
    if (deed == QuickFunction::Pacify && isSubBuilding) return "PROGRESS_FINISH_REBUILD";
    // A deed not named in this chain gets the text about pulling down.
    return deed == QuickFunction::Build          ? "PROGRESS_FINISH_BUILD_QUICK"
           : deed == QuickFunction::BuildUpLevel ? "PROGRESS_FINISH_LEVELUP_QUICK"
           : deed == QuickFunction::RebuildCity  ? "PROGRESS_FINISH_REBUILD_QUICK"
           : deed == QuickFunction::Pacify       ? "PROGRESS_FINISH_PACIFYING_QUICK"
                                                 : "PROGRESS_FINISH_DESTROYBUILDING_QUICK";
}

void BuildingWork::FinishQuickly(const PickInfo& building)
{
    // No price is asked for in this case; the box opens at once with a price of 0.
    if (Session::IsTeachBattle) return Offer(building, 0);
    const QuickFunction deed{ActorKind::QuickFunctionOf(building._state)};
    Ask<QuickProgressDiamondReq, QuickProgressDiamondRes>(this, {.id = building._id, .qucickFunction = deed},
                                                          [this, building](const auto& reply) {
                                                              // A price for another building is ignored, so it
                                                              // cannot show up in this building's box.
                                                              if (reply.id == building._id)
                                                                  Offer(building, reply.diamond);
                                                          });
}

void BuildingWork::Offer(const PickInfo& building, int32_t price)
{
    // Worked out from the same copy of the building that the price was asked with, so question,
    // price and purchase agree even if the building has changed its state since.
    const QuickFunction deed{ActorKind::QuickFunctionOf(building._state)};
    UIManager::Instance()->ShowCrystalCostBox(
        Localization::Get(QuestionFor(deed.type, ActorKind::IsSubBuildingTp(building._armyType))), price,
        [self = Ref(this), id = building._id, deed] {
            if (self)
                Ask<QuickProgressReq, QuickProgressRes>(
                    self.Get(), {.id = id, .qucickFunction = deed}, [](const auto&) {}, [self] { self->OnAnswered(); });
        });
}

// --- Giving it up

int32_t BuildingWork::Find(int32_t state)
{
    // The first match wins, so the order of this list is the rule: a state that matches both
    // Pacifying and Leveluping gives Pacifying. A new process has to be put in at its proper rank.
    for (const int32_t process :
         {MapObjState::Occupying, MapObjState::Executing2, MapObjState::Executing, MapObjState::Pacifying,
          MapObjState::RebuildingToDistrict, MapObjState::RebuildingToCity, MapObjState::Destroying,
          MapObjState::Leveluping, MapObjState::Buiding})
        if (ActorKind::MatchState(state, process)) return process;
    return -1;
}

// Not all that it has cost comes back.
static bool IsCostly(int32_t process, int32_t armyType)
{
    constexpr int32_t costly[] = {MapObjState::Buiding, MapObjState::Leveluping, MapObjState::RebuildingToCity,
                                  MapObjState::RebuildingToDistrict};
    // Pacifying is costly for sub-buildings only, in line with QuestionFor, which speaks of a
    // rebuild there.
    return std::ranges::count(costly, process) ||
           (process == MapObjState::Pacifying && ActorKind::IsSubBuildingTp(armyType));
}

void BuildingWork::Cancel(const PickInfo& building)
{
    const int32_t process = Find(building._state);
    // Without a running process there is nothing to give up, so no question appears.
    if (process < 0) return;
    const char* question =
        IsCostly(process, building._armyType) ? "MESSAGEBOX_CANCELPROCESS" : "MESSAGEBOX_CANCELSIMPLE";
    // The process and the id are copied when the question opens. What is cancelled is therefore
    // what the player was asked about, not whatever is running when the answer comes.
    Confirm(
        _instance.Get(), "GANG_TIPS", Localization::Get(question),
        [process, id = building._id] {
            Ask<CancelProcessReq, CancelProcessRes>(
                _instance.Get(), {.type = process, .id = id}, [](const auto&) {}, [] { _instance->OnAnswered(); });
        },
        OkOrNo);
}
