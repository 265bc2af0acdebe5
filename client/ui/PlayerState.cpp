/*
 * Hands out the player state that is set at present.
 */
#include "client/ui/PlayerState.h"

#include "client/core/Provided.h"

PlayerState& PlayerState::Current()
{
    return Provided<PlayerState>::Get();
}

void PlayerState::Set(PlayerState* state)
{
    Provided<PlayerState>::Set(state);
}

Signal<>& PlayerState::PurseChanged()
{
    // One signal for all states, so listeners stay when Set changes the state.
    static Signal<> changed;
    return changed;
}
