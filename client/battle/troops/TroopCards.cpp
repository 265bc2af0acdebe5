/*
 * Fills a list with troop cards and carries the player's ticks over to the new cards by troop id.
 */
#include "client/battle/troops/TroopCards.h"

#include "client/ui/panels/SkeinTools.h"

#include <algorithm>

void TroopCards::Show(const Ref<ui::List>& list, const Troops& troops, bool areGangTroops,
                      std::function<void()> changed, const std::function<int32_t(const StockBean&)>& toExpandLevel)
{
    // Read before _items is cleared, because the ticks live in the old cards. A troop missing from
    // the new list loses its tick.
    std::vector<MapObjId> ticked;
    for (const Shared<StockBean>& troop : Selected())
        ticked.push_back(troop->id);
    _items.clear();
    SkeinTools::SetGListData<PanelTroopsListItem>(
        list, troops, [&](PanelTroopsListItem& item, const Shared<StockBean>& troop, int32_t) {
            // Without a toExpandLevel function the card gets 0.
            item.SetData(troop, areGangTroops, changed, toExpandLevel ? toExpandLevel(*troop) : 0);
            item.SetSelected(std::ranges::count(ticked, troop->id) > 0);
            _items.emplace_back(&item);
        });
}

TroopCards::Troops TroopCards::Selected() const
{
    Troops troops;
    for (const Ref<PanelTroopsListItem>& item : _items)
        if (item && item->Selected()) troops.push_back(item->Bean());
    return troops;
}

void TroopCards::SelectAll(bool isSelected)
{
    for (const Ref<PanelTroopsListItem>& item : _items)
        if (item) item->SetSelected(isSelected);
}
