/*
 * Keeps a list of gift bags and shows a card for each, which the subclass makes in AddCard. Start
 * listens to the catalogue and asks for the products if they aren't there yet. Each later change,
 * once the catalogue is ready, first drops the bags that are no longer offered and then redraws.
 */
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
    GItemList->GetScroll()->ScrollToTop();
    _gemItemList = std::move(gemItemList);
    _waitJumpGiftId = waitJumpGiftId;
    SkeinPanel::SetData();
}

void GiftBagsPage::OnCatalogueChanged()
{
    if (!Catalogue::IsReady()) return;
    KeepOffered(_gemItemList);
    TryUpdateView();
}

void GiftBagsPage::KeepOffered(std::vector<Shared<GemItemBean>>& bags)
{
    std::erase_if(bags, [](const auto& bag) {
        // Until the catalogue is ready its map proves nothing, so a missing item counts as gone
        // only after that.
        const bool isGone = Catalogue::IsReady() && !Catalogue::MapGemItemBean.contains(bag->itemId);
        return isGone || !Catalogue::IsOffered(Catalogue::GetGiftBag(*bag));
    });
}

void GiftBagsPage::UpdateView()
{
    SetPage("Tips", !_gemItemList.empty());
    GItemList->ReturnItems();
    for (const auto& bag : _gemItemList)
        AddCard(bag);
    // The exchange clears the wish, so a redraw after a catalogue change doesn't scroll away from
    // where the player is. Cards are added in list order, so the position in the list is also that
    // of the card.
    const auto wanted = std::ranges::find(_gemItemList, std::exchange(_waitJumpGiftId, 0),
                                          [](const auto& bag) { return bag->productId; });
    if (wanted != _gemItemList.end()) GItemList->ScrollTo(static_cast<int>(wanted - _gemItemList.begin()));
}
