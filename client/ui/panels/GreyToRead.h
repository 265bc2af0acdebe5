#pragma once

#include "engine/object/Component.h"
#include "toolkit/stage/Node.h"

#include <initializer_list>

// For buttons that spend or decide what can't be taken back, and have just come where another one was: they are grey
// until the player can have read them.
inline void GreyToRead(engine::Component& panel, std::initializer_list<engine::Ref<ui::Node>> buttons)
{
    constexpr double Seconds = 1;
    for (const engine::Ref<ui::Node>& button : buttons) {
        if (!button->IsEnabled()) continue;
        button->SetEnabled(false);
        panel.After(Seconds, [button] {
            if (button) button->SetEnabled(true);
        });
    }
}
