#pragma once

#include "toolkit/stage/Container.h"

// A script that knows the component which it drives.
class ISkeinPanel {
public:
    virtual ~ISkeinPanel() = default;
    // For a window that does more then than its own close button. False: that one does it.
    virtual bool TakeBackKey() { return false; }

    engine::Ref<ui::Container> Panel;
};
