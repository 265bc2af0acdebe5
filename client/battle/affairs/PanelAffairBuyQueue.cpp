/*
 * Shows the goods that can be used or bought for the queue and sends the player's choice. Start
 * asks the server for the counts, the reply is kept in _data, and UpdateView builds a row from
 * each entry. Both ways end in TryRequest, but buying first passes through the gem dialog. A
 * successful answer closes the panel, so the counts are not refreshed in place.
 */
#include "client/battle/affairs/PanelAffairBuyQueue.h"

#include "client/battle/affairs/PanelAffairBuyQueueItem.h"
#include "client/battle/affairs/PanelInternalAffaris.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/BuyForGems.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/shop.h"
#include "engine/Log.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/globallist_build.h"

PANEL(PanelAffairBuyQueue, nodes(ItemList), clicks(OnCloseClick, OnBuyTakeLeadClick), controllers(IsEmpty));

void PanelAffairBuyQueue::Start()
{
    AskToShow<InternalAffairsInfoReq, InternalAffairsInfoRep>(this, {}, &PanelAffairBuyQueue::OnInternalAffairsInfoRep);
    SetStart();
}

void PanelAffairBuyQueue::OnInternalAffairsInfoRep(const InternalAffairsInfoRep::Data& reply)
{
    _data = reply;
    SetData();
}

void PanelAffairBuyQueue::UpdateView()
{
    SetPage("IsEmpty", _data.itemMap.empty());
    SkeinTools::SetGListData<PanelAffairBuyQueueItem>(
        ItemList, _data.itemMap, [this](PanelAffairBuyQueueItem& item, const auto& owned, int32_t) {
            const auto& [goodsId, count] = owned;
            // The id and the choice are copied, because the callback outlives this pass over the
            // map. A count of 0 leads to the purchase, a count of 3 to using one at once.
            item.SetData(goodsId, count, [this, id = goodsId, isBought = count == 0] {
                isBought ? OnPurchaseClick(id) : TryRequest(false, id);
            });
        });
}

void PanelAffairBuyQueue::OnPurchaseClick(int32_t goodsId)
{
    const LobbyShop* offer = Config<TLobbyShop>().Get(goodsId);
    // Without a shop row there is no price to show, so nothing is offered or sent.
    if (!offer) return engine::Log::Error("Can't find goods config in LobbyShop {}", goodsId);
    BuyForGems(this, "", Localization::Get("InternalAffairs_UnlockBuyTips"), offer->originalPrice,
               [this, goodsId] { TryRequest(true, goodsId); });
}

void PanelAffairBuyQueue::TryRequest(bool purchase, int32_t goodsId)
{
    if (goodsId < 1) return engine::Log::Error("the id of goods to purchase is unavailable  {}", goodsId);
    // The same request serves both cases; isNeedBuy alone tells the server whether to buy the
    // goods first.
    Ask<InternalAffairsBuyReq, RequestRes>(this, {.isNeedBuy = purchase, .goodsId = goodsId},
                                           [this](const RequestRes::Data&) {
                                               GameUtils::SynPlayerGem();
                                               SocketWorker::Instance()->SendProtocol<BuildCityListReq>({});
                                               Close();
                                           });
}

// Others come in a gift bag.
void PanelAffairBuyQueue::OnBuyTakeLeadClick(ui::Event&)
{
    constexpr int32_t TAKELEAD_LOBBYGIFTID = 82;
    UIManager::Instance()->OpenPanel("PanelEvents", TAKELEAD_LOBBYGIFTID);
    // Both panels close only if the events panel really opened; otherwise the player stays where
    // he was.
    if (!UIManager::Instance()->FindPopup("PanelEvents")) return;
    Close();
    PanelInternalAffaris::ClosePanel();
}
