#pragma once

#include "client/names.h"
#include "toolkit/widgets/Button.h"

// The buttons on which the lobby and a battle's screen tell of something new, each by a red point.
struct RedPoints {
    Ref<ui::Button> messages, tech, officers, alliance, more;

    // From Reminders and RoleProgress, whose events tell when.
    void Update() const;
};
