/*
 * Fills a popup about one officer: his name and pictures, his tags, his effects at two levels, and
 * one page on how to get him. Both Open overloads end in SetData, which stores its arguments
 * before handing over to SkeinPanel, and UpdateView reads those fields. WhatIsOffered chooses the
 * page, and that choice decides whether prices or fragments are filled in. Gold, gems and
 * fragments are spent through one lobby request in Buy, while the store price goes through
 * OfficerStore. Both ways end by telling the callback, if there is one.
 */
#include "client/officers/PanelOfficerDetailMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/officers/OfficerStore.h"
#include "client/officers/PanelOfficerEffect.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/officers/PanelOfficerTagItem.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/officer.h"

#include <algorithm>

PANEL(PanelOfficerDetailMain,
      nodes(GTagList, GEffectList, GIconLoader, GFrameLoader, GLetterIconLoader, GFragmentIcon, GNickNameText,
            GOfficerNameText, GCurLevelText, GCurFragmentText, GNeedFragmentText, GLevelProgress, GDiamondBtn,
            GMoneyBtn, GDollarBtn, GTipsBtn, GUnlockBtn),
      clicks(OnDiamondBuyClick, OnGoldClick, OnUSDClick, OnFragmentUnlockClick, OnCloseClick),
      controllers(tips, Level_Show, fragment_color, unlock_state));

// The two levels depend on where he is seen. In a battle, the player's own officer at level 4 of
// 10 is compared at 4 and 5, and at level 10 the minimum keeps both at 10. In any other case level
// 1 is set against the highest, here 1 and 10. An owned level below 1 counts as 1.
void PanelOfficerDetailMain::Open(const OfficerInfoNew& officer, Shared<OfficerInfo> owned, bool isOther)
{
    const int32_t highest = PanelOfficerMain::GetMaxLevel(officer.expType);
    const bool hasLevel = owned && !isOther && GameUtils::IsInBattle();
    const int32_t level = hasLevel ? std::max(1, owned->level) : 1;
    UIManager::Instance()->AddPopupPanel<PanelOfficerDetailMain>()->SetData(
        "", {}, officer, level, hasLevel ? std::min(level + 1, highest) : highest, isOther, owned);
}

void PanelOfficerDetailMain::Open(Shared<OfficerInfo> owned)
{
    // An officer without a config row opens no window.
    if (const auto* officer = Config<TOfficerInfoNew>().Get(owned->id)) Open(*officer, owned);
}

void PanelOfficerDetailMain::SetData(const std::string& storePrice, Shared<GemItemBean> gem,
                                     const OfficerInfoNew& officer, int32_t level, int32_t next, bool isOthers,
                                     Shared<OfficerInfo> owned, std::function<void(bool)> bought)
{
    _price = storePrice;
    _gemBean = std::move(gem);
    // Only the address is kept, so the officer has to outlive the window's use of him.
    _officerInfo = &officer;
    _curLevel = level;
    _nextLevel = next;
    _isOther = isOthers;
    _info = std::move(owned);
    _callback = std::move(bought);
    SkeinPanel::SetData();
}

void PanelOfficerDetailMain::UpdateView()
{
    ShowOfficer();
    ShowTags();
    // A shop price hides the level even for an owned officer; it needs an empty price, the
    // player's own officer and a battle, all at once.
    SetPage("Level_Show", _price.empty() && _info && !_isOther && GameUtils::IsInBattle());
    const Offer offer = WhatIsOffered();
    SetPage("tips", offer);
    if (_info && !GameUtils::IsInLobby()) ShowOwnLevel();
    if (offer == Prices) ShowPrices();
    // ShowFragments dereferences UnlockCost without a test, so it may run only for this offer,
    // which WhatIsOffered returns only when the cost is found.
    if (offer == Unlocking) ShowFragments();
}

// The order of the tests is the rule: owning him beats a price, and a price beats fragments. So an
// owned officer shows no price buttons even if the shop passed a price, and fragments are offered
// only for an unowned officer without a price, in a window not marked as another's.
PanelOfficerDetailMain::Offer PanelOfficerDetailMain::WhatIsOffered() const
{
    const Offer none = GameUtils::IsInLobby() ? Nothing : Level;
    if (_info) return none;
    if (!_price.empty()) return Prices;
    return !_isOther && UnlockCost() ? Unlocking : none;
}

// --- Who he is

void PanelOfficerDetailMain::ShowOfficer()
{
    GOfficerNameText->SetText(Localization::Rich("ShopTextColor", {_officerInfo->name()}));
    GNickNameText->SetText(ui::Marked{_officerInfo->title()});
    PanelPartOfficer::Show(*_officerInfo, GIconLoader, GFrameLoader, GLetterIconLoader);
    GTipsBtn->SetTooltip(_officerInfo->dec());
    // The list gets a vector of one officer, so there is one block, which receives both levels.
    SkeinTools::SetGListData<PanelOfficerEffect>(GEffectList, std::vector{_officerInfo},
                                                 [this](auto& block, const OfficerInfoNew* officer, int32_t) {
                                                     block.SetData(_info, *officer, _curLevel, _nextLevel);
                                                 });
}

void PanelOfficerDetailMain::ShowTags()
{
    SkeinTools::SetGListData<PanelOfficerTagItem>(GTagList, config::ReadInts(_officerInfo->tag(), '|'),
                                                  [](auto& item, int32_t tag, int32_t) { item.SetData(tag); });
}

void PanelOfficerDetailMain::ShowOwnLevel()
{
    if (ShowLevel(*_officerInfo, *_info, GCurLevelText, GLevelProgress))
        GLevelProgress->GetChild("title")->SetText(Localization::Get("OFFICER_LEVEL_MAX"));
}

// --- How to have him

static void ShowPrice(const Ref<ui::Button>& button, int32_t price, const std::string& text = {})
{
    // A price of 0 or less hides the button. For dollars the config number decides only this, and
    // the store's text is what the player reads: with 5 in the config and "--" from the store, the
    // button is visible but disabled.
    button->SetVisible(price > 0);
    button->SetText(text.empty() ? std::to_string(price) : text);
    button->SetEnabled(text != "--"); // the store doesn't know it
}

void PanelOfficerDetailMain::ShowPrices()
{
    ShowPrice(GDiamondBtn, _officerInfo->diamond);
    ShowPrice(GMoneyBtn, _officerInfo->gold);
    ShowPrice(GDollarBtn, _officerInfo->dollar, _price);
}

// The cost is the row for star level 0. It is none without an officer window, before the lobby's
// first answer has brought the fragments, or when the table lacks the row.
const OfficerStarLv* PanelOfficerDetailMain::UnlockCost() const
{
    const Ref<PanelOfficerMain>& window = PanelOfficerMain::Instance;
    return window && window->FragmentMap()
               ? Config<TOfficerStarLv>().Get({.officerId = _officerInfo->id, .starLevel = 0})
               : nullptr;
}

void PanelOfficerDetailMain::ShowFragments()
{
    enum { NotThisWay, Enough, Lacking };
    const OfficerStarLv& cost = *UnlockCost();
    const int32_t* held = PanelOfficerMain::Instance->FragmentMap()->Get(_officerInfo->id);
    const int32_t owned = held ? *held : 0;
    // A cost below 1 means that fragments can't unlock him, so it must not pass as enough although
    // 0 >= 0. With a cost of 30, holding 12 gives Lacking and holding 30 gives Enough.
    const bool isEnough = cost.num > 0 && owned >= cost.num;
    GUnlockBtn->GetController("redDot_show")->SetSelectedIndex(isEnough);
    SetPage("unlock_state", cost.num < 1 ? NotThisWay : isEnough ? Enough : Lacking);
    SetPage("fragment_color", isEnough);
    if (cost.num < 1) return;
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GFragmentIcon))
        icon->SetData(cost.goodsId, 0);
    GCurFragmentText->SetText(std::to_string(owned));
    GNeedFragmentText->SetText(std::to_string(cost.num));
}

void PanelOfficerDetailMain::OnFragmentUnlockClick(ui::Event&)
{
    if (_info) return Tell("OFFICER_UNLOCK_PROMPT");
    Buy(Fragments);
}

// The dialog shows the gem price for Gems and the other price otherwise. Nothing is sent until its
// callback runs, and then only if the window reference still holds.
void PanelOfficerDetailMain::ConfirmPrice(BuyType type)
{
    UIManager::Instance()->ShowConsumeDialog({}, _officerInfo->name(),
                                             {OfficerStore::Price(*_officerInfo, type == Gems)}, EShowStyle::e_buy, {},
                                             {}, [self = Ref(this), type] {
                                                 if (self) self->Buy(type);
                                             });
}

// The enum's numbers travel in the request, gold as 1, gems as 2 and fragments as 3, so reordering
// BuyType would change what the lobby is asked for.
void PanelOfficerDetailMain::Buy(BuyType type)
{
    Ask<LobbyBuyOfficerReq, LobbyBuyOfficerRep>(this, {.buyType = type, .oid = _officerInfo->id},
                                                &PanelOfficerDetailMain::OnLobbyBuyOfficerRep);
}

void PanelOfficerDetailMain::OnLobbyBuyOfficerRep(const LobbyBuyOfficerRep::Data&)
{
    OfficerStore::ShowAcquired(*_officerInfo);
    // Windows opened through Open pass no callback, hence the test.
    if (_callback) _callback(true);
    Close();
}

void PanelOfficerDetailMain::OnUSDClick(ui::Event&)
{
    if (!_gemBean) return;
    // The callback is copied into the lambda so that the opener hears of the purchase even when
    // the window reference is empty. Unlike a lobby purchase this one leaves the window open and
    // only turns the page away from the prices.
    OfficerStore::Instance()->Buy(_gemBean, *_officerInfo, [self = Ref(this), told = _callback] {
        if (self) self->SetPage("tips", Level);
        if (told) told(true);
    });
}
