#pragma once

#include "client/core/Session.h"
#include "engine/maths/Vector.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/login.h"

#include <functional>

// What shared windows know of the player, in the lobby and in battles. client/session fills it in; without it the
// player owns nothing.
class PlayerState {
public:
    virtual ~PlayerState() = default;

    struct Purse {
        int32_t diamond = 0;
        int32_t gold = 0; // the lobby's money
        int32_t crystal = 0;
        int32_t maxCrystal = 0;
        int32_t money = 0; // the battle's
    };
    virtual Purse GetPurse() { return {}; }
    // Asks the server what the player owns.
    virtual void RequestPurse() {}
    static Signal<>& PurseChanged();

    // In a battle; none when nothing of a city is selected. The battle's selection fills in the question.
    Shared<CityInfo> SelectedCity() { return AskSelectedCity ? AskSelectedCity() : Shared<CityInfo>(); }
    static inline std::function<Shared<CityInfo>()> AskSelectedCity;

    // Moves the battle's camera.
    virtual void LookAt(Vector2 position) { (void)position; }

    static PlayerState& Current();
    // None takes it away again.
    static void Set(PlayerState* state);
};

namespace GameUtils {

inline bool IsInLobby()
{
    return bool(Session::Lobby);
}
inline bool IsInBattle()
{
    return bool(Session::Battle);
}
inline int32_t GemNum()
{
    return PlayerState::Current().GetPurse().diamond;
}
inline int32_t CrystalNum()
{
    return PlayerState::Current().GetPurse().crystal;
}
inline void SynPlayerGem()
{
    PlayerState::Current().RequestPurse();
}

}
