#pragma once

#include "client/ui/panels/PanelTabs.h"

// The page of that class in a window with tabs.
template <class Page>
Ref<Page> PageOf(const PanelTabs& window)
{
    for (const auto& [name, page] : window.GetPages())
        if (const Ref<Page> found = page->Owner().template Get<Page>()) return found;
    return {};
}
