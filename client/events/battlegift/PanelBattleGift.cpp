#include "client/events/battlegift/PanelBattleGift.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/player/PlayerManager.h"
#include "client/shop/PayManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/effects/PanelEffects.h"
#include "client/ui/goods/CostList.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/ShowInfo.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/GoodType.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield_reward.h"
#include "config/tables/goods.h"
#include "config/tables/shop.h"
#include "toolkit/design/Format.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelBattleGift, nodes(TitleText, CostText, CostIcon, ItemList, GEffectGraph), clicks(OnBuyClick, OnCloseClick),
      controllers(Contr_Buy, CostItem, CostTxt_Color));

void PanelBattleGift::SetData(int32_t giftId)
{
    _giftId = giftId;
}

void PanelBattleGift::Start()
{
    const auto& packs = Config<TBattlefieldGiftpackage>();
    pack = packs.Get(_giftId);
    const auto here = std::ranges::find(packs._data, CurrentBattle::Id(), &BattlefieldGiftpackage::sceneId);
    if (!pack && here != packs._data.end()) pack = &*here;
    if (!pack) {
        UIManager::Instance()->ShowErrorMessage(Localization::Get("PanelBattleGift_None"));
        return Close();
    }
    _data = GameUtils::GetBattlefieldGiftPackageInfoList(pack->id);
    _sourceTitleText = TitleText->GetText();
    Listen<GiftPackageRecieveListRep>(&PanelBattleGift::OnGiftPackageRecieveListRep);
    Listen<LobbyBagListRep>(&PanelBattleGift::OnLobbyBagListRep);
    if (pack->dollar > 0) PayManager::Instance()->RequestProducts(Ref(this), [this](const auto&) { TryUpdateView(); });
    SetProtocol();
    SkeinPanel::SetData();
    SetStart();
}

void PanelBattleGift::SendProtocol()
{
    SkeinPanel::SendProtocol();
    SocketWorker::Instance()->SendProtocol<GiftPackageRecieveListReq>({.giftId = pack->id});
    LobbyRequest<LobbyBagListReq>();
}

void PanelBattleGift::OnGiftPackageRecieveListRep(const Shared<GiftPackageRecieveListRep::Data>& reply)
{
    _data_levelInfo = reply;
    UpdateAfterProtocol();
}

void PanelBattleGift::OnLobbyBagListRep(const LobbyBagListRep::Data& reply)
{
    _itemOwnNum = 0;
    for (const auto& item : reply.itemList)
        if (item->itemId == pack->itemId) _itemOwnNum = item->itemNum;
    TryUpdateView();
}

PanelBattleGiftItem::State PanelBattleGift::StateOf(const BattlefieldGiftpackageInfo& level) const
{
    using enum PanelBattleGiftItem::State;
    const auto& taken = _data_levelInfo->recieveList;
    if (std::ranges::find(taken, level.level) != taken.end()) return Taken;
    const bool isReached = PlayerManager::MainPlayer()._level >= level.level;
    if (_data_levelInfo->bought) return isReached ? CanGet : BoughtBelow;
    return isReached ? Reached : Below;
}

void PanelBattleGift::UpdateView()
{
    TitleText->SetText(ui::Format(_sourceTitleText, {pack->name()}));
    SetPage("Contr_Buy", !_data_levelInfo->bought);
    UpdateCost();
    SkeinTools::SetGListData<PanelBattleGiftItem>(ItemList, _data, [this](auto& row, const auto* level, int32_t) {
        row.InitData(*level, StateOf(*level), PlayerManager::MainPlayer()._level, [this] { Receive(); });
    });
    _embers.Stop();
    _embers = After(1, [this] { GameUtils::PlayParticleEffect(GEffectGraph, "RisingEmbers"); });
}

void PanelBattleGift::UpdateCost()
{
    enum { Items, Money, Gems, NotSold };
    const auto show = [this](int32_t kind, const std::string& text, bool isLacking) {
        SetPage("CostItem", kind);
        SetPage("CostTxt_Color", isLacking);
        CostText->SetText(text);
    };
    if (pack->itemId != 0 && pack->itemNum != 0) {
        const Goods* price = GoodsManager::GetGoods(pack->itemId);
        ShowIcon(CostIcon, price ? price->icon() : "");
        return show(Items, fmt::format("{}/{}", _itemOwnNum, pack->itemNum), _itemOwnNum < pack->itemNum);
    }
    if (pack->dollar < 1) return show(Gems, std::to_string(pack->diamond), GameUtils::GemNum() < pack->diamond);
    const auto items = PayManager::GetGemItemsByType(PayManager::Battle_gift);
    const auto item = std::ranges::find(items, pack->id, [](const auto& each) { return each->productId; });
    _gemItemBean = item == items.end() ? Shared<GemItemBean>() : *item;
    show(_gemItemBean ? Money : NotSold, _gemItemBean ? PayManager::PriceText(*_gemItemBean) : "", false);
}

// --- Buying

void PanelBattleGift::OnBuyClick(ui::Event&)
{
    if (pack->itemNum > 0) return BuyForItems();
    if (pack->dollar > 0) return BuyInStore();
    AskForGems(Localization::Get("PanelBattleGift_BuyTip"), pack->diamond, {});
}

void PanelBattleGift::BuyInStore()
{
    if (!_gemItemBean) return;
    PayManager::Instance()->CheckPay(_gemItemBean, 1, Ref(this), [this](const PayFinishedEventArgs& paid) {
        if (paid.code != PayCode::Success) return;
        UIManager::Instance()->ShowErrorMessage(Localization::Get("PanelBattleGift_BuySuccess"));
        SocketWorker::Instance()->SendProtocol<RefreshGiftReq>({.goodsId = paid.item->itemId});
        SetProtocol();
    });
}

// Gems take the place of those that are missing.
void PanelBattleGift::BuyForItems()
{
    const int32_t missing = pack->itemNum - _itemOwnNum;
    if (missing <= 0) return SendBuy({{pack->itemId, pack->itemNum}});
    const LobbyShop* price = Config<TLobbyShop>().Get(pack->itemId);
    if (!price) return;
    const int32_t gems = missing * price->originalPrice;
    Map<int32_t, int32_t> goods{{GT_DIAMOND, gems}};
    if (_itemOwnNum > 0) goods[pack->itemId] = _itemOwnNum;
    AskForGems(ui::Format(Localization::Get("PanelBattleGift_BuyTip2"), {missing}), gems, std::move(goods));
}

void PanelBattleGift::AskForGems(const std::string& text, int32_t gems, Map<int32_t, int32_t> goods)
{
    UIManager::Instance()->ShowConsumeDialog(Localization::Get("PanelBattleGift_BuyTitle"), text,
                                             {{GT_DIAMOND, gems, GameUtils::GemNum()}}, EShowStyle::e_pay, {}, {},
                                             [self = Ref(this), goods = std::move(goods)] {
                                                 if (self) self->SendBuy(goods);
                                             });
}

void PanelBattleGift::SendBuy(Map<int32_t, int32_t> goods)
{
    Ask<GiftPackageBuyReq, GiftPackageBuyRep>(
        this, {.giftId = pack->id, .buyType = GiftPackageBuyReq::diamond, .goodsMap = std::move(goods)},
        [this](const auto& reply) {
            if (reply.code != 0) UIManager::Instance()->ShowErrorMessage(Localization::GetErrMsg(reply.code));
            GameUtils::SynPlayerGem();
            SetProtocol();
        });
}

// --- What it gives

void PanelBattleGift::Receive()
{
    GiftRecieveReq::Data request{.giftId = pack->id};
    std::vector<config::GoodsCount> prizes;
    for (const auto* level : _data) {
        if (StateOf(*level) != PanelBattleGiftItem::CanGet) continue;
        request.levels.push_back(level->level);
        for (const auto& [id, count] : config::ReadGoods(level->prize(), '|', ',')) {
            const auto same = std::ranges::find(prizes, id, &config::GoodsCount::goodsId);
            config::SetCount(prizes, id, count + (same == prizes.end() ? 0 : same->count));
        }
    }
    if (request.levels.empty()) return;
    Ask<GiftRecieveReq, GiftRecieveRep>(this, request, [this, prizes](const auto& reply) {
        SetProtocol();
        if (reply.code != 0) return UIManager::Instance()->ShowErrorMessage(Localization::GetErrMsg(reply.code));
        UIManager::Instance()->ShowErrorMessage(Localization::Get("PanelBattleGift_HaveGetTip"));
        std::vector<ShowInfo> received;
        for (const auto& [id, count] : prizes)
            received.push_back({.id = id, .num = count});
        UIManager::Instance()->ShowGoodsResultShowDialog(received);
    });
}
