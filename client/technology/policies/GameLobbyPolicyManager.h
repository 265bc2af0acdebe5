#pragma once

// Policies become available with the levels of the lobby role. The lobby tells of new ones until the player has looked.
class GameLobbyPolicyManager {
public:
    static bool HasNewPolicy();
    // The player looks at them.
    static void OnClickPolicyBtn();
    // All have been taken back, and can be learnt anew.
    static void OnReset();
};
