#include "client/events/sales/PanelMonthCard.h"

#include "client/events/sales/PanelMonthCardItem.h"
#include "client/shop/PayManager.h"
#include "client/ui/Ask.h"
#include "client/ui/SkeinTools.h"

PANEL(PanelMonthCard, nodes(ItemList), clicks(), controllers(Tips));

void PanelMonthCard::Start()
{
    Listen<GetMonthcardListRep>(&PanelMonthCard::OnGetMonthcardListRep);
    PayManager::CatalogueChanged().Add(this, [this] { TryUpdateView(); });
    if (!PayManager::IsReady()) PayManager::Instance()->RequestProducts();
    if (!known) Ask<GetMonthcardListReq, GetMonthcardListRep>(this, {}, [](const auto&) {});
    SetStart();
}

void PanelMonthCard::SetData(Shared<GetMonthcardListRep::Data> reply)
{
    known = std::move(reply);
    if (known) SkeinPanel::SetData();
}

void PanelMonthCard::UpdateView()
{
    const auto& cards = known->monthcardList;
    SetPage("Tips", !cards.empty());
    SkeinTools::SetGListData<PanelMonthCardItem>(
        ItemList, cards, [](auto& item, const Shared<MothcardBean>& card, int32_t) { item.SetData(card); });
}
