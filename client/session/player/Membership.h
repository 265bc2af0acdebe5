#pragma once

#include "client/names.h"
#include "engine/object/Signal.h"

#include <cstdint>
#include <string>

// The one place that knows when the player is in an alliance, or in none any more: the lobby's one, and on a
// battlefield the one that he plays for there. Whatever shows it listens, and asks GameUtils::GangId.
class Membership {
public:
    // An id below 1 means none. Without a name the known one stays: the lobby tells it soon.
    static void Set(int64_t gangId);
    static void Set(int64_t gangId, const std::string& name, const std::string& badge);
    static void SetInBattle(int64_t gangId);
    static void SetInBattle(int64_t gangId, const std::string& name, const std::string& badge);
    static Signal<>& Changed();

    // Others have let the player into an alliance, or sent him away.
    static void TellDecision(bool isMember);
};
