/*
 * Gives the shared gift bag page its cards with places to fill, each taken from the list's pool
 * and handed its bag.
 */
#include "client/events/sales/PanelActivityCustomGiftMain.h"

#include "client/events/sales/PanelActivityCustomGiftItem.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelActivityCustomGiftMain, nodes(GItemList), clicks(), controllers(Tips));

void PanelActivityCustomGiftMain::AddCard(const Shared<GemItemBean>& bag)
{
    SkeinManager::GListAddItemFromPool<PanelActivityCustomGiftItem>(GItemList)->SetData(bag);
}
