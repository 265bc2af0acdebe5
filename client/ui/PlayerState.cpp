#include "client/ui/PlayerState.h"

static PlayerState nobody;
static PlayerState* current = &nobody;

PlayerState& PlayerState::Current()
{
    return *current;
}

void PlayerState::Set(PlayerState* state)
{
    current = state ? state : &nobody;
}

Event<>& PlayerState::PurseChanged()
{
    static Event<> changed;
    return changed;
}
