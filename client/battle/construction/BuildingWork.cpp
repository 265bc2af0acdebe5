#include "client/battle/construction/BuildingWork.h"

#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/ui/boxes/CloseWhenOver.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "protocol/messages/common/map_object.h"
#include "protocol/messages/ls/army_building.h"
#include "protocol/messages/ls/quick.h"

#include <algorithm>
#include <limits>

Ref<BuildingWork> BuildingWork::_instance;

// Others may have asked for it too.
void BuildingWork::OnCreate()
{
    _instance = this;
    for (const int32_t reply : {QuickProgressRes::PROTOCOL_TYPE, CancelProcessRes::PROTOCOL_TYPE})
        SocketWorker::Listeners(reply).Add(this, [this](const qvio::Body&) { OnAnswered(); });
    SocketWorker::Listeners(BuildListInfoRes::PROTOCOL_TYPE).Add(this, [this](const qvio::Body& list) {
        _listed = list.As<BuildListInfoRes>();
    });
}

void BuildingWork::OnAnswered()
{
    ActorManager::Instance()->RequestBuildingStateUpdate();
    OnChange.Raise();
}

// Whether it is still being done. What the player saw can end by itself, and what was pulled down is gone.
std::function<bool()> BuildingWork::ProgressOf(const PickInfo& building) const
{
    const auto find = [id = building._id] { return ActorManager::Instance()->TryGetActor(id); };
    // Of what is selected the player hears out of view, too.
    const auto isSelected = [id = building._id, state = building._state] {
        const PickInfo* active = Selector::Instance()->ActiveSelection();
        return active && active->_id == id && Find(active->_state & state) >= 0;
    };
    return [find, isSelected, wasInView = bool(find()), wasSelected = isSelected(), state = building._state,
            end = EndOf(building._id)] {
        if (!_instance) return false;
        if (const Ref<Actor> actor = find()) return Find(actor->StateValue() & state) >= 0;
        return !wasInView && (isSelected() || !wasSelected) && ServerClock::Now() < end;
    };
}

// Nobody tells that it has ended out of view, but its city's list has said when it will. Never, where that isn't known.
int64_t BuildingWork::EndOf(const MapObjId& building) const
{
    const auto* known = _listed ? _listed->currBuildInfoMap.Get(building) : nullptr;
    const int64_t end = known ? (*known)->currState.restTime : 0;
    return end > ServerClock::Now() ? end : std::numeric_limits<int64_t>::max();
}

// The server refuses what comes too late: that it has ended by itself while the order was on its way.
static void TellOfRefusal(int32_t refusal, const std::function<bool()>& goesOn)
{
    if (goesOn()) ErrCodeManager::ShowServerError(refusal);
}

// The player may take his time to answer.
static std::function<void()> WhileItLasts(const std::function<bool()>& goesOn, std::function<void()> deed)
{
    return [goesOn, deed = std::move(deed)] {
        if (goesOn()) deed();
    };
}

// --- Finishing it

static const char* QuestionFor(int32_t deed, bool isSubBuilding)
{
    if (deed == QuickFunction::Pacify && isSubBuilding) return "PROGRESS_FINISH_REBUILD";
    return deed == QuickFunction::Build          ? "PROGRESS_FINISH_BUILD_QUICK"
           : deed == QuickFunction::BuildUpLevel ? "PROGRESS_FINISH_LEVELUP_QUICK"
           : deed == QuickFunction::RebuildCity  ? "PROGRESS_FINISH_REBUILD_QUICK"
           : deed == QuickFunction::Pacify       ? "PROGRESS_FINISH_PACIFYING_QUICK"
                                                 : "PROGRESS_FINISH_DESTROYBUILDING_QUICK";
}

void BuildingWork::FinishQuickly(const PickInfo& building)
{
    if (Session::IsTeachBattle) return Offer(building, 0);
    const QuickFunction deed{ActorKind::QuickFunctionOf(building._state)};
    AskFirst<QuickProgressDiamondReq, QuickProgressDiamondRes>(
        this, {.id = building._id, .qucickFunction = deed}, [this, building](const auto& reply) {
            // A late answer can be about another building.
            reply.id == building._id ? Offer(building, reply.diamond) : FinishQuickly(building);
        });
}

void BuildingWork::Offer(const PickInfo& building, int32_t price)
{
    const QuickFunction deed{ActorKind::QuickFunctionOf(building._state)};
    const auto goesOn = ProgressOf(building);
    UIManager::Instance()->ShowCrystalCostBox(
        Localization::Get(QuestionFor(deed.type, ActorKind::IsSubBuildingTp(building._armyType))), price,
        WhileItLasts(goesOn, [id = building._id, deed, goesOn] {
            Ask<QuickProgressReq, QuickProgressRes>(
                _instance.Get(), {.id = id, .qucickFunction = deed},
                EvenRefused([goesOn](const auto& reply) { TellOfRefusal(reply.retCode, goesOn); }),
                [] { _instance->OnAnswered(); });
        }));
    CloseWhenOver(goesOn);
}

// --- Giving it up

int32_t BuildingWork::Find(int32_t state)
{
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
    return std::ranges::count(costly, process) ||
           (process == MapObjState::Pacifying && ActorKind::IsSubBuildingTp(armyType));
}

void BuildingWork::Cancel(const PickInfo& building)
{
    const int32_t process = Find(building._state);
    if (process < 0) return;
    const char* question =
        IsCostly(process, building._armyType) ? "MESSAGEBOX_CANCELPROCESS" : "MESSAGEBOX_CANCELSIMPLE";
    const auto goesOn = _instance->ProgressOf(building);
    Confirm(_instance.Get(), "GANG_TIPS", Localization::Get(question),
            WhileItLasts(goesOn, [process, id = building._id, goesOn] {
                Ask<CancelProcessReq, CancelProcessRes>(
                    _instance.Get(), {.type = process, .id = id},
                    EvenRefused([goesOn](const auto& reply) { TellOfRefusal(reply.code, goesOn); }),
                    [] { _instance->OnAnswered(); });
            }),
            {"MESSAGEBOX_YES", "MESSAGEBOX_NO"}); // "Cancel" could mean either
    CloseWhenOver(goesOn);
}
