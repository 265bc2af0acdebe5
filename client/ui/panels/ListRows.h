#pragma once

#include "client/ui/panels/SkeinManager.h"
#include "toolkit/widgets/Rows.h"

// Refills a list that can get long: however many entries there are, only item panels that the player can see exist.
// They are filled as they come into view, so `fill` captures what it needs, and no locals by reference.
//
//     SetGListRows<PanelFriendsItem>(GItemList, friends.size(), [this](auto& item, int32_t index) { ... });
template <class T, class Fill>
void SetGListRows(Ref<ui::List> list, size_t count, Fill fill)
{
    const BindData* data = SkeinManager::LoadBindData<T>();
    if (!data) return;
    ui::Rows::Show(list, static_cast<int>(count), data->Url(),
                   [fill = std::move(fill)](Ref<ui::Container> row, int index) {
                       if (Ref<T> item = SkeinManager::AddComponentScript<T>(row)) fill(*item, index);
                   });
}
