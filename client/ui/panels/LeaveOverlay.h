#pragma once

#include "client/names.h"
#include "toolkit/stage/Container.h"

#include <initializer_list>

// For ISkeinPanel::TakeBackKey of panels with pages that lie over the rest: the first page of their controllers is the
// one without them. False: none of them was open.
inline bool LeaveOverlay(const Ref<ui::Container>& panel, std::initializer_list<const char*> controllers)
{
    bool wasOpen = false;
    for (const char* name : controllers) {
        const Ref<ui::Controller> controller = panel->GetController(name);
        if (!panel->IsShown() || controller->GetSelectedIndex() == 0) continue;
        controller->SetSelectedIndex(0);
        wasOpen = true;
    }
    return wasOpen;
}
