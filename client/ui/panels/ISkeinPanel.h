#pragma once

#include "toolkit/stage/Container.h"

// A script that knows the component which it drives.
class ISkeinPanel {
public:
    virtual ~ISkeinPanel() = default;
    // For a window that does more then than its own close button. False: that one does it.
    virtual bool TakeBackKey() { return false; }
    // A window that asks nothing: the player can close it while what lies below is still loading.
    virtual bool OnlyTells() const { return false; }

    engine::Ref<ui::Container> Panel;
};
