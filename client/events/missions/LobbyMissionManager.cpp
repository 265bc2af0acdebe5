/*
 * Keeps the current mission of the lobby's chain and offers its reward once it is finished.
 * Synchronisations and replies to a submission both end in SetProgressMission, which updates or
 * replaces the mission and starts the waiting routine. That routine opens the reward panel, whose
 * callback submits the mission, and the reply brings the next list.
 */
#include "client/events/missions/LobbyMissionManager.h"

#include "client/core/RoleManager.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/player/AfterLogin.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelTaskComplete.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/mission.h"

// The lobby tells by itself which mission it is.
static const AfterLogin missions([] { LobbyMissionManager::Instance(); });

Ref<LobbyMissionManager> LobbyMissionManager::Instance()
{
    static Ref<LobbyMissionManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void LobbyMissionManager::OnCreate()
{
    SocketWorker::AddProtListener<SynMissionDataRep>(this, &LobbyMissionManager::OnSynMissionDataRep);
}

void LobbyMissionManager::OnSynMissionDataRep(const SynMissionDataRep::Data& reply)
{
    if (reply.retCode == 0) SetProgressMission(reply.curMainMissionList);
}

// Only the first counts.
void LobbyMissionManager::SetProgressMission(const Missions& missions)
{
    // A mission without a config row counts as none, so the row that OfferWhenFree dereferences
    // was found before the routine started.
    if (missions.empty() || !ExtMission::RowOf(missions.front()->id)) {
        if (!_progressMission) return;
        _offer.Stop();
        _progressMission.reset();
        return onMissionChanged.Raise();
    }
    const MissionData& mission = *missions.front();
    const bool isSame = _progressMission && _progressMission->Proto->id == mission.id;
    // Taken before Update overwrites the state. A finished mission that is sent again starts no
    // second offer, while one that arrives already finished is offered at once.
    const bool wasFinished = isSame && _progressMission->State == MissionState::Finished;
    if (isSame) {
        _progressMission->Update(mission);
    } else {
        // Otherwise an offer still waiting for a free screen would pop up for the mission that is
        // being replaced.
        _offer.Stop();
        _progressMission.emplace(mission);
    }
    if (!wasFinished && _progressMission->State == MissionState::Finished) {
        _offer = StartRoutine(OfferWhenFree(mission.id));
    }
    // Progress within the same mission raises nothing; listeners hear of a change of mission,
    // after the new one is in place.
    if (!isSame) onMissionChanged.Raise();
}

// Takes the id by value, because the routine may wait long after the message that held the mission
// is gone.
Routine LobbyMissionManager::OfferWhenFree(int32_t missionId)
{
    co_await Until([] { return !UIManager::Instance()->Popuping() && !UIManager::Instance()->IsLoadingBkg(); });
    UIManager::Instance()->AddPopupPanel<PanelTaskComplete>()->SetData(
        *ExtMission::RowOf(missionId), [missionId] { Instance()->OnSubmitMission(missionId); });
}

void LobbyMissionManager::OnSubmitMission(int32_t missionId)
{
    Ask<SubmitMissionReq, SubmitMissionRep>(this, {.missionId = missionId}, &LobbyMissionManager::OnSubmitMissionRep);
}

void LobbyMissionManager::OnSubmitMissionRep(const SubmitMissionRep::Data& reply)
{
    GameUtils::SynPlayerGem();
    // A mission outside the main chain must not replace the current one.
    if (!reply.isMain) return;
    if (const Mission* mission = ExtMission::RowOf(reply.missionId)) Monitor::MissionCompleted(*mission);
    SetProgressMission(reply.curMainMissionList);
}
