#pragma once

#include "client/core/Manager.h"
#include "client/session/missions/ExtMission.h"
#include "engine/object/Signal.h"
#include "protocol/messages/lobby/mission.h"

#include <optional>

// The chain of missions through which the lobby leads the role: one after the other. When the current one is finished
// the player is asked to claim its reward, which brings the next.
class LobbyMissionManager : public Component {
public:
    static Ref<LobbyMissionManager> Instance();

    // None when there is no mission.
    const ExtMission* ProgressMission() const { return _progressMission ? &*_progressMission : nullptr; }
    // There is another mission, or none any more.
    Signal<> onMissionChanged;

protected:
    void OnCreate() override;

private:
    using Missions = std::vector<Shared<MissionData>>;

    void OnSynMissionDataRep(const SynMissionDataRep::Data& reply);
    void SetProgressMission(const Missions& missions);
    Routine OfferWhenFree(int32_t missionId);
    void OnSubmitMission(int32_t missionId);
    void OnSubmitMissionRep(const SubmitMissionRep::Data& reply);

    std::optional<ExtMission> _progressMission;
    Routine _offer;
};
