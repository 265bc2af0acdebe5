#include "client/events/sales/GiftBagsPage.h"

#include "client/shop/pay/Catalogue.h"

#include <algorithm>

void GiftBagsPage::Start()
{
    Catalogue::Changed().Add(this, [this] { OnCatalogueChanged(); });
    if (!Catalogue::IsReady()) Catalogue::Instance()->RequestProducts();
    SetStart();
}

void GiftBagsPage::SetData(std::vector<Shared<GemItemBean>> gemItemList, int32_t waitJumpGiftId)
{
    const auto id = [](const auto& bag) { return bag->itemId; };
    const bool isSame = std::ranges::equal(gemItemList, _gemItemList, {}, id, id);
    _gemItemList = std::move(gemItemList);
    _waitJumpGiftId = waitJumpGiftId;
    SkeinPanel::SetData();
    if (!isSame && IsStart()) GItemList->ScrollTo(0);
}

// The same bags, as the lobby tells of them now. One that has ended is gone.
void GiftBagsPage::OnCatalogueChanged()
{
    std::vector<Shared<GemItemBean>> known;
    for (const auto& bag : _gemItemList)
        if (const auto* now = Catalogue::MapGemItemBean.Get(bag->itemId);
            now && Catalogue::IsOffered(Catalogue::GetGiftBag(**now)))
            known.push_back(*now);
    if (!Catalogue::IsReady()) return;
    _gemItemList = std::move(known);
    TryUpdateView();
}

void GiftBagsPage::UpdateView()
{
    SetPage("Tips", !_gemItemList.empty());
    GItemList->ReturnItems();
    for (const auto& bag : _gemItemList)
        AddCard(bag);
    const auto wanted = std::ranges::find(_gemItemList, std::exchange(_waitJumpGiftId, 0),
                                          [](const auto& bag) { return bag->productId; });
    if (wanted != _gemItemList.end()) GItemList->ScrollTo(static_cast<int>(wanted - _gemItemList.begin()));
}
