/*
 * Gives the shared gift bag page its plain cards, each taken from the list's pool and handed its
 * bag.
 */
#include "client/events/sales/PanelEventsGiftStore.h"

#include "client/events/sales/PanelEventsGiftStoreItem.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelEventsGiftStore, nodes(GItemList), clicks(), controllers(Tips));

void PanelEventsGiftStore::AddCard(const Shared<GemItemBean>& bag)
{
    SkeinManager::GListAddItemFromPool<PanelEventsGiftStoreItem>(GItemList)->SetData(bag);
}
