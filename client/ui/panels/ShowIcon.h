#pragma once

#include "client/ui/panels/SkeinManager.h"

// A picture on a node, by the name that tables and servers give it. An empty name takes the picture away. Designs may
// lack the node.
inline void ShowIcon(const Ref<ui::Node>& node, const std::string& icon, const char* package = SkeinManager::Icons)
{
    if (node) node->SetIcon(icon.empty() ? "" : SkeinManager::GetLocalUrl(package, icon));
}
