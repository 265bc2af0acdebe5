/*
 * Shows the offers as pages and keeps the dots, the page number and the reported offer in step
 * with the page in view. SetData names the offer to begin with, UpdateView rebuilds the pages and
 * goes back to it, and OnPageChange records whichever offer is then in view. _gifts holds the ids
 * in the order of the pages, so that a page number is also an index into it.
 */
#include "client/events/offers/PanelConditionGiftMain.h"

#include "client/events/offers/ConditionGiftManager.h"
#include "client/events/offers/PanelConditionGiftPageItem.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/panels/SkeinTools.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelConditionGiftMain, nodes(GPageList, GPagePointList, GPageText), clicks(OnCloseClick),
      controllers(PageDot_State));

static constexpr size_t MAX_PAGE = 10; // beyond, the pages are counted

void PanelConditionGiftMain::SetData(int32_t jumpShowGift)
{
    _current = jumpShowGift;
    SkeinPanel::SetData();
}

void PanelConditionGiftMain::Start()
{
    const Ref<ConditionGiftManager> offers = ConditionGiftManager::Instance();
    // A purchase closes the window whichever offer it was for.
    offers->_conditionGiftBuySuccess.Add(this, [this](int32_t) { Close(); });
    GPageList->GetScroll()->onScroll.Add(this, [this](ui::Event&) { OnPageChange(); });
    GPagePointList->onItemClick.Add(
        this, [this](ui::Event&) { GPageList->GetScroll()->SetPage(GPagePointList->GetSelectedIndex(), true); });
    Catalogue::Instance()->RequestProducts(Ref(this), [this] { TryUpdateView(); });
    SetStart();
}

// Again when the store has told its prices: the player stays with the offer that he looks at.
void PanelConditionGiftMain::UpdateView()
{
    const auto offers = ConditionGiftManager::Instance()->GetConditionGiftList();
    _gifts.clear();
    for (const auto& offer : offers)
        _gifts.push_back(offer->id);
    // Copied before the lists are touched, because a scroll event during the refill would let
    // OnPageChange overwrite _current.
    const int32_t looksAt = _current;
    SkeinTools::SetGListData<PanelConditionGiftPageItem>(
        GPageList, offers, [](auto& page, const Shared<ConditionGiftInfo>& offer, int32_t) { page.SetData(offer); });
    GPagePointList->ReturnItems();
    // Ten offers get ten dots; eleven get none, and the controller's other page takes over.
    for (size_t i = 0; i < _gifts.size() && _gifts.size() <= MAX_PAGE; i++)
        GPagePointList->AddItem();
    GPagePointList->SetVisible(_gifts.size() > 1);
    SetPage("PageDot_State", _gifts.size() > MAX_PAGE);
    // With the ids 7, 4, 9 and looksAt 9 this is page 2; an id that isn't there, such as 0 or an
    // offer that has ended, leads to page 0.
    const auto place = std::ranges::find(_gifts, looksAt);
    GPageList->GetScroll()->SetPage(place == _gifts.end() ? 0 : static_cast<int>(place - _gifts.begin()), false);
    // Called directly, so that the texts are right even if setting the page raised no scroll
    // event.
    OnPageChange();
}

void PanelConditionGiftMain::OnPageChange()
{
    const auto page = static_cast<size_t>(GPageList->GetScroll()->GetPage());
    // Without offers there is no page to look up, and a negative page turns into a huge number
    // that stops here too.
    if (page >= _gifts.size()) return;
    _current = _gifts[page];
    if (_gifts.size() <= MAX_PAGE) GPagePointList->SetSelectedIndex(static_cast<int>(page));
    GPageText->SetText(fmt::format("{}/{}", page + 1, _gifts.size()));
    // The exchange stores the new id and yields the former one, so the many scroll events within a
    // page report its offer once.
    if (std::exchange(_read, _current) != _current) ConditionGiftManager::Instance()->OnConditionGiftReadReq(_current);
}
