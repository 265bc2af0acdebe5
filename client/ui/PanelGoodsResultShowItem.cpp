/*
 * Shows one item of a result with its icon and transition, and a moment later an effect over it,
 * in the colour of its quality.
 */
#include "client/ui/PanelGoodsResultShowItem.h"

#include "client/core/ResourceLoader.h"
#include "client/ui/PanelPartGoods.h"
#include "client/ui/ParticleUIEffect.h"
#include "client/ui/SkeinManager.h"
#include "client/ui/UIManager.h"

PANEL(PanelGoodsResultShowItem, nodes(GGoodsLoader), transitions(t0));

void PanelGoodsResultShowItem::SetData(const ShowInfo& showInfo)
{
    _showInfo = showInfo;
    SkeinPanel::SetData();
}

void PanelGoodsResultShowItem::UpdateView()
{
    Panel->GetTransition("t0")->Play();
    // A refresh within the 0.2 seconds would otherwise let two effects appear.
    _effect.Stop();
    _effect = StartRoutine(PlayEffect());
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLoader)) icon->SetData(_showInfo);
}

Routine PanelGoodsResultShowItem::PlayEffect()
{
    co_await Seconds(0.2);
    const Ref<Object> effect = UIManager::CreateEffect("icon_kuosan.prefab", &Panel->Owner());
    if (!effect) co_return;
    // The middle of the panel, with y counted downwards as negative: 100 by 80 gives (50, -40).
    effect->SetLocalPosition({Panel->GetWidth() / 2, -Panel->GetHeight() / 2, 0});
    const bool isGoods = _showInfo.type == ShowInfo::InfoType::Goods;
    // What is not goods has no quality here, so its effect keeps its own colours.
    const Goods* goods = isGoods ? ResourceLoader::GetConfig<TGoods>().Get(_showInfo.id) : nullptr;
    if (const auto colours = effect->Get<ParticleUIEffect>(); colours && goods)
        colours->SetColor(UIManager::GetQualityColor(goods->quality));
}
