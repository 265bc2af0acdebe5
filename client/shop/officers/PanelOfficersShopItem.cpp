/*
 * Draws one officer with his price and passes clicks on to the page. The offer is worked out by
 * the page and handed over in SetData; the row chooses its pages, texts and countdown from it and
 * never changes it.
 */
#include "client/shop/officers/PanelOfficersShopItem.h"

#include "client/core/ConfigSets.h"
#include "client/shop/pay/Catalogue.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/officer.h"
#include "toolkit/design/Format.h"

PANEL(PanelOfficersShopItem,
      nodes(GQualityBgLoader, GIconLoader, GFrameLoader, GLetterIconLoader, GNameText, GTimeText, GPriceText,
            GDiscountText, GOtherBuyConsumeText),
      clicks(OnShowDetailClick, OnBuyClick), controllers(Purchase, isDiscount, limit, purse));

void PanelOfficersShopItem::SetData(const OfficerInfoNew& officer, OfficerOffer price, Actions calls)
{
    // Keeps a pointer, not a copy: the officer must outlive the row, as the rows of the config
    // table do that the page passes.
    _officerInfo = &officer;
    _offer = std::move(price);
    _actions = std::move(calls);
    SkeinPanel::SetData();
}

void PanelOfficersShopItem::Start()
{
    // The designed text is the pattern for the name. It is kept so that UpdateView can fill it
    // afresh for each officer.
    _orginalNameText = GNameText->GetDesigned();
    SetStart();
}

void PanelOfficersShopItem::UpdateView()
{
    GNameText->SetText(ui::Format(_orginalNameText, {_officerInfo->name()}));
    PanelPartOfficer::Show(*_officerInfo, GIconLoader, GFrameLoader, GLetterIconLoader);
    const auto* quality = Config<TOfficerQualityEnum>().Get(_officerInfo->qualityAssets);
    ShowIcon(GQualityBgLoader, quality ? quality->productBg() : "", "基础包");
    ShowPrice();
    BeginCountDown();
}

void PanelOfficersShopItem::ShowPrice()
{
    // The value of the enum picks the page, from Money at 0 to Owned at 3, so the order of Kind
    // must match the controller.
    SetPage("Purchase", _offer.kind);
    SetPage("isDiscount", bool(_offer.regular));
    GPriceText->SetText(_offer.item ? Catalogue::PriceText(*_offer.item) : "--");
    GDiscountText->SetText(_offer.regular ? Catalogue::PriceText(*_offer.regular) : "");
    const PlayerState::Purse purse = PlayerState::Current().GetPurse();
    const bool isForGems = _offer.kind == OfficerOffer::Gems;
    // Anything but Gems takes the gold price, so for Money and Owned this number isn't what the
    // offer costs.
    const int32_t price = isForGems ? _officerInfo->diamond : _officerInfo->gold;
    GOtherBuyConsumeText->SetText(std::to_string(price));
    // Having exactly the price is enough: at a price of 100 a purse of 100 gives false, one of 99
    // gives true.
    SetPage("purse", price > (isForGems ? purse.diamond : purse.gold));
}

void PanelOfficersShopItem::BeginCountDown()
{
    enum { NoLimit, Sale, Discount };
    const bool isLimited = _offer.end.has_value();
    // A regular price is there just while a lower one applies, so its presence tells a discount
    // from a plain limited sale.
    SetPage("limit", !isLimited ? NoLimit : _offer.regular ? Discount : Sale);
    if (isLimited)
        Countdown::Show(GTimeText, *_offer.end, _actions.over);
    else
        Countdown::Stop(GTimeText);
}

void PanelOfficersShopItem::OnBuyClick(ui::Event& event)
{
    event.Stop(); // it doesn't show him
    _actions.buy(*_officerInfo, _offer);
}
