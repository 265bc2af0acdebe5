#pragma once

#include <cstdint>
#include <string>

// How the player's role comes into an alliance and out of it. Whatever shows the alliance follows.
class Membership {
public:
    // The lobby's one. Asks for a place in it; the windows in which the player looked for one close as soon as the
    // lobby has decided. `position` names the window for reports.
    static void Apply(int64_t gangId, const std::string& gangName, const std::string& position);
    static void Leave(int64_t gangId);
    // The role has left it, or it is no more.
    static void HasEnded();
    // The role is in it now; -1: in none.
    static void Set(int64_t gangId);
    static void Set(int64_t gangId, const std::string& name, const std::string& badge);

    // That of the battlefield.
    static void ApplyInBattle(int64_t gangId, const std::string& gangName, const std::string& position);
    // Asks somebody into the own one.
    static void InviteInBattle(int64_t role, const std::string& position);
    static void LeaveInBattle();
    static void SetInBattle(int64_t gangId);

    // What came of an application, by EJoinGangApplyResult.
    static void Report(int64_t gangId, int32_t result);
};
