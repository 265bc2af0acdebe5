#pragma once

#include "client/names.h"
#include "client/session/player/RemindType.h"
#include "toolkit/widgets/Button.h"

// The buttons on which the lobby and a battle's screen tell of something new, each by a red point.
struct RedPoints {
    Ref<ui::Button> messages, tech, officers, alliance, more;

    // Reminds that none of these buttons stands for do nothing.
    void Show(RemindType type, bool isNew) const;
    // What the player's own role has to wait for.
    void Update() const;
};
