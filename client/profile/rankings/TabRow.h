#pragma once

#include "toolkit/widgets/List.h"

#include <string>
#include <vector>

// A list of tabs that come from data: the seasons of a ranking, its cups. Its design is one radio button.
inline void ShowTabs(const engine::Ref<ui::List>& list, const std::vector<std::string>& titles, int selected)
{
    list->ReturnItems();
    for (const std::string& title : titles)
        list->AddItem()->SetText(title);
    list->SetSelectedIndex(selected);
    list->ScrollTo(selected);
}
