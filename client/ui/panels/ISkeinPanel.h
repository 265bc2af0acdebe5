#pragma once

#include "toolkit/stage/Container.h"

// A script that knows the component which it drives.
class ISkeinPanel {
public:
    virtual ~ISkeinPanel() = default;

    engine::Ref<ui::Container> Panel;
};
