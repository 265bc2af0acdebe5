#include "client/ui/PanelGoodsResultShowItem.h"

#include "client/core/ResourceLoader.h"
#include "client/ui/PanelPartGoods.h"
#include "client/ui/SkeinManager.h"
#include "client/ui/UIManager.h"

PANEL(PanelGoodsResultShowItem, nodes(GGoodsLoader, GFlash), transitions(t0));

void PanelGoodsResultShowItem::SetData(const ShowInfo& showInfo)
{
    _showInfo = showInfo;
    SkeinPanel::SetData();
}

void PanelGoodsResultShowItem::UpdateView()
{
    const bool isGoods = _showInfo.type == ShowInfo::InfoType::Goods;
    const Goods* goods = isGoods ? ResourceLoader::GetConfig<TGoods>().Get(_showInfo.id) : nullptr;
    GFlash->SetColour(UIManager::GetQualityColor(goods ? goods->quality : 1));
    Panel->GetTransition("t0")->Play();
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GGoodsLoader)) icon->SetData(_showInfo);
}
