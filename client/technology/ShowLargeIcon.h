#pragma once

#include "client/ui/panels/ShowIcon.h"

// The large picture of a unit or a skin, which has the name of its icon.
inline void ShowLargeIcon(const Ref<ui::Node>& node, const std::string& icon)
{
    constexpr const char* LargeIcons = "图标2";
    SkeinManager::LoadPackage(LargeIcons);
    ShowIcon(node, icon, LargeIcons);
}
