#pragma once

#include "client/session/missions/MissionTarget.h"

#include <array>

namespace qv {
struct Mission;
}

enum class MissionState : int8_t {
    Unfinished,
    Finished, // its reward waits
    Completed
};

// A mission that the player has, in a battle or in the lobby.
class ExtMission {
public:
    // Of LogicMissionData or MissionData. None has no row in the tables: see RowOf.
    template <class Record>
    explicit ExtMission(const Record& record) : ExtMission(*RowOf(record.id))
    {
        Update(record);
    }
    static const Mission* RowOf(int32_t id);

    template <class Record>
    void Update(const Record& record)
    {
        State = static_cast<MissionState>(record.state);
        Targets[0].Progress = record.progress1;
        Targets[1].Progress = record.progress2;
        Targets[2].Progress = record.progress3;
    }

    const Mission* Proto;
    MissionState State = MissionState::Unfinished;
    std::array<ExtMissionTarget, 3> Targets;

private:
    explicit ExtMission(const Mission& row);
};
