/*
 * Lists the month cards of the reply it is given and keeps their reminder in step. The cards are
 * shared objects: an item that claims its reward changes the same card that ShowPoint reads
 * afterwards, and the callback given to each item is what runs ShowPoint again.
 */
#include "client/events/sales/PanelMonthCard.h"

#include "client/events/PanelEvents.h"
#include "client/events/sales/PanelMonthCardItem.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/SkeinTools.h"

#include <algorithm>

PANEL(PanelMonthCard, nodes(ItemList), clicks(), controllers(Tips));

void PanelMonthCard::Start()
{
    // The items look up their price in the catalogue, so they must be drawn again when it changes.
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    if (!Catalogue::IsReady()) Catalogue::Instance()->RequestProducts();
    SetStart();
}

void PanelMonthCard::SetData(Shared<GetMonthcardListRep::Data> reply)
{
    _known = std::move(reply);
    SkeinPanel::SetData();
}

void PanelMonthCard::UpdateView()
{
    const auto& cards = _known->monthcardList;
    SetPage("Tips", !cards.empty());
    SkeinTools::SetGListData<PanelMonthCardItem>(
        ItemList, cards,
        [this](auto& item, const Shared<MothcardBean>& card, int32_t) { item.SetData(card, [this] { ShowPoint(); }); });
    ShowPoint();
}

void PanelMonthCard::ShowPoint()
{
    const bool isOn = std::ranges::any_of(_known->monthcardList, [](const auto& card) {
        return card->monthCardState == PanelMonthCardItem::CanGetReward;
    });
    // Both a redraw and a claim lead here, so the reds are refreshed only when the answer has
    // changed.
    if (Reminders::Has(RemindType::MonthCard) == isOn) return;
    Reminders::Set(RemindType::MonthCard, isOn);
    PanelEvents::RefreshReds();
}
