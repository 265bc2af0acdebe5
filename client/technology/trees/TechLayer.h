#pragma once

#include "client/technology/trees/TechItem.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

#include <vector>

// A layer of a tree. The selected technology stays marked when the layer is drawn anew.
class TechLayer : public SkeinPanel {
public:
    Ref<ui::Text> GLayerText, GConditionText;
    Ref<ui::List> GItemList;

    void OnSelected(int32_t tech);
    // After a change of levels.
    void Refresh();

protected:
    // Before all items are added again, and for each of them once it has its data.
    void ReturnItems();
    void Keep(const Ref<TechItem>& item);

private:
    int32_t _selected = 0;
    std::vector<Ref<TechItem>> _csItemList;
};
