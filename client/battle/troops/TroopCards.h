#pragma once

#include "client/battle/troops/PanelTroopsListItem.h"

#include <vector>

// Stored troops as a list of cards, of which the player ticks some or all.
class TroopCards {
public:
    using Troops = std::vector<Shared<StockBean>>;

    // Who was ticked stays so: the list comes again whenever somebody has been formed. `changed` tells of each tap.
    void Show(const Ref<ui::List>& list, const Troops& troops, bool areGangTroops, std::function<void()> changed,
              const std::function<int32_t(const StockBean&)>& toExpandLevel = {});

    size_t Count() const { return _items.size(); }
    // In the order of the list.
    Troops Selected() const;
    bool AreAllSelected() const { return !_items.empty() && Selected().size() == _items.size(); }
    void SelectAll(bool isSelected);

private:
    std::vector<Ref<PanelTroopsListItem>> _items;
};
