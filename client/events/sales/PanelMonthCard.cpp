#include "client/events/sales/PanelMonthCard.h"

#include "client/events/PanelEvents.h"
#include "client/events/sales/PanelMonthCardItem.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/shop/pay/Catalogue.h"
#include "client/shop/pay/PayManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelMonthCard, nodes(ItemList), clicks(), controllers(Tips));

void PanelMonthCard::Start()
{
    Listen<GetMonthcardListRep>(&PanelMonthCard::OnGetMonthcardListRep);
    Catalogue::Changed().Add(this, [this] { TryUpdateView(); });
    if (!Catalogue::IsReady()) Catalogue::Instance()->RequestProducts();
    if (!_known) AskToShow<GetMonthcardListReq, GetMonthcardListRep>(this);
    SetStart();
}

void PanelMonthCard::SetData(Shared<GetMonthcardListRep::Data> reply)
{
    _known = std::move(reply);
    if (_known) SkeinPanel::SetData();
}

void PanelMonthCard::UpdateView()
{
    if (!_known) return SetPage("Tips", 0); // the lobby refused to tell
    const auto& cards = _known->monthcardList;
    SetPage("Tips", !cards.empty());
    SkeinTools::SetGListData<PanelMonthCardItem>(
        ItemList, cards,
        [this](auto& item, const Shared<MothcardBean>& card, int32_t) { item.SetData(card, [this] { ShowPoint(); }); });
    ShowPoint();
}

bool PanelMonthCard::HasReward(const GetMonthcardListRep::Data& cards)
{
    return std::ranges::any_of(
        cards.monthcardList, [](const auto& card) { return card->monthCardState == PanelMonthCardItem::CanGetReward; });
}

void PanelMonthCard::ShowPoint()
{
    const bool isOn = HasReward(*_known);
    if (Reminders::Has(RemindType::MonthCard) == isOn) return;
    Reminders::Set(RemindType::MonthCard, isOn);
    if (const auto events = PanelEvents::Instance()) events->TryRefreshAllReds();
}
