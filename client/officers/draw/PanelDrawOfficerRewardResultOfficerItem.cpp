/*
 * Shows one drawn officer in the list of rewards. UpdateView plays the transition for a new or an
 * exchanged officer, loads the portrait and, after an exchange, the goods given instead, and then
 * sets a short timer for a particle burst.
 */
#include "client/officers/draw/PanelDrawOfficerRewardResultOfficerItem.h"

#include "client/core/ConfigSets.h"
#include "client/ui/effects/ParticleUIEffect.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelPartOfficer.h"
#include "config/tables/Lists.h"
#include "config/tables/officer.h"

PANEL(PanelDrawOfficerRewardResultOfficerItem, nodes(Officer, Goods), controllers(isConverted), transitions(t0, t1));

void PanelDrawOfficerRewardResultOfficerItem::SetData(Shared<DrawRewardBean> bean)
{
    _data = std::move(bean);
    SkeinPanel::SetData();
}

void PanelDrawOfficerRewardResultOfficerItem::UpdateView()
{
    const OfficerInfoNew* officer = GoodsManager::OfficerOf(_data->goodsId);
    if (!officer) return;
    SetPage("isConverted", _data->isExchange);
    Panel->GetTransition(_data->isExchange ? "t1" : "t0")->Play();
    if (const auto portrait = SkeinManager::CreateGLoaderObject<PanelPartOfficer>(Officer))
        portrait->SetData(officer->id);
    const OfficerReturn* instead = Config<TOfficerReturn>().Get(officer->id);
    // The reward text may name several goods, but the first is the one shown. Without a row for
    // the officer the list is empty and no icon is made.
    const auto goods = instead ? config::ReadGoods(instead->reward(), ';', '|') : std::vector<config::GoodsCount>();
    if (_data->isExchange && !goods.empty())
        if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(Goods))
            icon->SetData(goods[0].goodsId, goods[0].count);
    // Stops the burst of an earlier reward, in case the item is filled again within the 0.2
    // seconds.
    _effect.Stop();
    // The quality is read now and kept by value, so the burst fits this reward even if _data
    // changes meanwhile.
    _effect = After(0.2, [this, quality = GoodsManager::GetGoods(_data->goodsId)->quality] {
        ParticleUIEffect::BurstOn(Panel, quality);
    });
}
