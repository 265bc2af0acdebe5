#pragma once

#include "client/core/time/ServerClock.h"
#include "client/names.h"
#include "engine/object/Component.h"
#include "toolkit/widgets/Text.h"

// The servers' time of day, in the text's place for it. Whatever begins, begins by this clock: the device's may be
// hours away from it.
inline void ShowServersClock(Component& panel, const Ref<ui::Text>& text)
{
    panel.Every(0, 1, [text] { text->Fill({ui::Moment{ServerClock::Calendar()}}); });
}
