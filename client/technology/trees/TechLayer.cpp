/*
 * Keeps the layer's items beside the list that draws them, so that a selection or a change of
 * levels reaches each one; ReturnItems empties both.
 */
#include "client/technology/trees/TechLayer.h"

void TechLayer::ReturnItems()
{
    _csItemList.clear();
    GItemList->ReturnItems();
}

void TechLayer::Keep(const Ref<TechItem>& item)
{
    item->OnSelected(_selected);
    _csItemList.push_back(item);
}

void TechLayer::OnSelected(int32_t tech)
{
    _selected = tech;
    for (const auto& item : _csItemList)
        item->OnSelected(tech);
}

void TechLayer::Refresh()
{
    for (const auto& item : _csItemList)
        item->TryUpdateView();
}
