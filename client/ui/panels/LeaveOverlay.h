#pragma once

#include "client/names.h"
#include "toolkit/stage/Container.h"

#include <initializer_list>

// Does nothing any more, and goes.
inline bool LeaveOverlay(const Ref<ui::Container>&, std::initializer_list<const char*>)
{
    return false;
}
