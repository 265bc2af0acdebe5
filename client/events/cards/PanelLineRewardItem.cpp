/*
 * Fills a card with the reward of one board place, picks its page and decides which side is up.
 */
#include "client/events/cards/PanelLineRewardItem.h"

#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelLineRewardItem, nodes(GCardBack, GCardFront, GGoodsLabel), clicks(DoClipCard), controllers(state));

void PanelLineRewardItem::SetData(const PanelFlipcardManager& board, PanelFlipcardManager::Place place,
                                  std::function<void()> claimed)
{
    _claim = std::move(claimed);
    const FlipcardBean* taken = board.GetFlipcardBeanByPos(place);
    const bool isReady = board.IsClaimable(place);
    config::GoodsCount goods = board.GetRewardByPos(place);
    // What the player really got goes before the board's reward for the place. A bean without
    // goods leaves the board's reward.
    if (taken && taken->goodsId > 0) goods = {taken->goodsId, taken->goodsNum};
    SetPage("state", taken ? "claimed" : isReady ? "ready" : "going");
    _back = GCardBack;
    _front = GCardFront;
    Show(taken || !board.IsSecret(place));
    if (goods.goodsId > 0)
        SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLabel)->SetData(goods.goodsId, goods.count, !isReady);
}

void PanelLineRewardItem::Reveal(std::function<void()> finished)
{
    // SetData leaves a taken card showing its face, so that is hidden first for the turn to have
    // something to reveal.
    Show(false);
    Turn(std::move(finished));
}
