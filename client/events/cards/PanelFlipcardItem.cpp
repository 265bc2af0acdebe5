/*
 * Shows one card and turns it once its prize is known. A click only calls the stored callback; the
 * turn starts when the owner passes the bean to Reveal. SetData must come first, since it sets the
 * callback and both sides.
 */
#include "client/events/cards/PanelFlipcardItem.h"

#include "client/ui/effects/ParticleUIEffect.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelFlipcardItem, nodes(GCardBack, GCardFront, GGoodsLabel), clicks(DoClipCard));

void PanelFlipcardItem::SetData(const FlipcardBean* bean, std::function<void()> flipped)
{
    _flip = std::move(flipped);
    _back = GCardBack;
    _front = GCardFront;
    if (bean) ShowGoods(*bean);
    // A bean means the card was flipped earlier, so it is shown without the turn that Reveal
    // makes.
    Show(bean != nullptr);
}

void PanelFlipcardItem::ShowGoods(const FlipcardBean& bean)
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLabel)->SetData(bean.goodsId, bean.goodsNum);
}

void PanelFlipcardItem::Reveal(const FlipcardBean& bean, std::function<void()> finished)
{
    ShowGoods(bean);
    // This runs after the turn, so it keeps the goods id and not the reference to the bean.
    Turn([this, finished = std::move(finished), id = bean.goodsId] {
        const Goods* goods = GoodsManager::GetGoods(id);
        ParticleUIEffect::BurstOn(GCardFront, goods ? goods->quality : 0);
        finished();
    });
}
