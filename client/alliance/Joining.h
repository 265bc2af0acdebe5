#pragma once

#include <cstdint>
#include <string>

class SkeinPanel;

// How the player comes into an alliance and out of it. What comes of it stands in Membership.
class Joining {
public:
    // The lobby's one. `page` asks for a place in it; the windows in which the player looked for one close as soon as
    // the lobby has decided. `position` names the window for reports.
    static void Apply(SkeinPanel* page, int64_t gangId, const std::string& gangName, const std::string& position);
    static void Leave(SkeinPanel* page, int64_t gangId);
    // The role has left it, or it is no more.
    static void HasEnded();

    // That of the battlefield.
    static void ApplyInBattle(SkeinPanel* page, int64_t gangId, const std::string& gangName,
                              const std::string& position);
    // Asks somebody into the own one.
    static void InviteInBattle(int64_t role, const std::string& position);
    static void LeaveInBattle(SkeinPanel* page);

    // What came of an application, by EJoinGangApplyResult.
    static void Report(int64_t gangId, int32_t result);
};
