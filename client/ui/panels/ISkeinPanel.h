#pragma once

#include "toolkit/stage/Component.h"

// A script that knows the component which it drives.
class ISkeinPanel {
public:
    virtual ~ISkeinPanel() = default;

    engine::Ref<ui::Component> Panel;
};
