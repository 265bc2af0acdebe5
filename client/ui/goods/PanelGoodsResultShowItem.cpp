/*
 * Shows one received thing, plays its transition and lets a burst of sparks follow. The dialog
 * takes these entries from a pool, so UpdateView has to reset what an earlier use left behind.
 */
#include "client/ui/goods/PanelGoodsResultShowItem.h"

#include "client/core/ConfigSets.h"
#include "client/ui/effects/ParticleUIEffect.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelGoodsResultShowItem, nodes(GGoodsLoader), transitions(t0));

void PanelGoodsResultShowItem::SetData(const ShowInfo& showInfo)
{
    _showInfo = showInfo;
    SkeinPanel::SetData();
}

void PanelGoodsResultShowItem::UpdateView()
{
    Panel->GetTransition("t0")->Play();
    const bool isGoods = _showInfo.type == ShowInfo::InfoType::Goods;
    // Only goods have a quality here. Officers, medals and policies pass 0, which leaves the
    // sparks in their own colour.
    const Goods* goods = isGoods ? Config<TGoods>().Get(_showInfo.id) : nullptr;
    // A burst still waiting from an earlier use would otherwise go off on the new content.
    _effect.Stop();
    _effect = After(0.2, [this, quality = goods ? goods->quality : 0] { ParticleUIEffect::BurstOn(Panel, quality); });
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLoader)) icon->SetData(_showInfo);
}
