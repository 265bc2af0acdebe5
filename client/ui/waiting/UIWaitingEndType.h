#pragma once

#include <cstdint>

// What the waiting indicator does when no answer comes.
enum class UIWaitingEndType : int32_t {
    Never,       // only hides
    Login,       // connection error
    Close,       // a box that says that the servers are busy
    EnterBattle, // connection error, or the offer to report it after repeated ones
};
