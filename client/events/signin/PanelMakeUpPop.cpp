/*
 * Offers to make up a missed day and runs the caller's callback once the player agrees. Start
 * reads the cost in goods from the client config, then the shop list gives the price in gems, and
 * UpdateView sets both against what the player has. Signing itself is left to the callback.
 */
#include "client/events/signin/PanelMakeUpPop.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/events/PanelEvents.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"

#include <algorithm>

PANEL(PanelMakeUpPop, nodes(GGoodsLabel, GGoodsNameText, GNeedGoodsNumText, GOwnerGoodsNumText, GNeedDiamondText),
      clicks(OnCancelClick, OnConfirmClick, OnBuyClick), controllers(enoughDiamond, item_enough));

void PanelMakeUpPop::SetData(int32_t makeupGoodNum, std::function<void()> callback)
{
    _makeupGoodNum = makeupGoodNum;
    _callback = std::move(callback);
    SkeinPanel::SetData();
}

void PanelMakeUpPop::Start()
{
    // The setting is "goods|number", so "1201|2" asks for two of goods 1201. It is read before
    // SetProtocol because the shop reply is searched for _needGoodsId.
    const auto cost = config::ReadInts(Config<TClientConfig>().Text("eExtraSignGoods", ""), '|');
    if (cost.size() == 2) _needGoodsId = cost[0], _needGoodsNum = cost[1];
    Listen<LobbyPurchaseItemRep>(&PanelMakeUpPop::OnLobbyPurchaseItemRep);
    SetProtocol();
    SetStart();
}

void PanelMakeUpPop::SendProtocol()
{
    constexpr int32_t PremiumItems = 1;
    AskToShow<LobbyShopListReq, LobbyShopListRep>(this, {.type = PremiumItems}, &PanelMakeUpPop::OnLobbyShopListRep);
}

void PanelMakeUpPop::OnLobbyShopListRep(const LobbyShopListRep::Data& reply)
{
    const auto item =
        std::ranges::find(reply.shopItemList, _needGoodsId, [](const auto& each) { return each->goodsId; });
    // The price is for one piece: 2 pieces at 30 gems come to 60.
    if (item != reply.shopItemList.end()) _needDiamondNum = _needGoodsNum * (*item)->originalPrice;
    UpdateAfterProtocol();
}

void PanelMakeUpPop::UpdateView()
{
    const Goods* goods = GoodsManager::GetGoods(_needGoodsId);
    GGoodsNameText->SetText(goods ? goods->name() : "");
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLabel)->SetData(_needGoodsId, 0);
    GNeedGoodsNumText->SetText(std::to_string(_needGoodsNum));
    GOwnerGoodsNumText->SetText(std::to_string(_makeupGoodNum));
    GNeedDiamondText->SetText(std::to_string(_needDiamondNum));
    // Page 1 of both controllers means too few, despite their names. Needing 3 and having 2 gives
    // page 1, and having exactly 3 gives page 0.
    SetPage("item_enough", _needGoodsNum > _makeupGoodNum);
    SetPage("enoughDiamond", _needDiamondNum > GameUtils::GemNum());
}

void PanelMakeUpPop::MakeUp()
{
    // The callback is moved out first, so that the call after Close doesn't depend on this panel's
    // members.
    const auto makeUp = std::move(_callback);
    Close();
    makeUp();
}

void PanelMakeUpPop::OnBuyClick(ui::Event&)
{
    // Having exactly the price is enough. Below it, the player is offered the gem store instead.
    if (_needDiamondNum <= GameUtils::GemNum()) return MakeUp();
    OfferGems();
}

void PanelMakeUpPop::OfferGems()
{
    Confirm(
        this, "DAILYSIGNIN_DIAMOND_PROMPT_TITLE", Localization::Get("DAILYSIGNIN_DIAMOND_PROMPT_CONTENT"),
        [this] {
            constexpr int32_t Gems = 0;
            // This popup and the events panel are both taken away before the store opens.
            Close();
            UIManager::Instance()->RemovePopupPanel<PanelEvents>();
            UIManager::Instance()->ShowPayStore(Gems);
        },
        OkOrNo);
}
