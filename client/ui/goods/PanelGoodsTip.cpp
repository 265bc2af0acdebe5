#include "client/ui/goods/PanelGoodsTip.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelGoodsTip, nodes(Bg, Name, TypeName, Des, Icon), clicks(OnCloseClick));

void PanelGoodsTip::SetData(const Goods& shown, Ref<ui::Component> pointedAt)
{
    goods = shown;
    target = pointedAt;
    SkeinPanel::SetData();
}

void PanelGoodsTip::UpdateView()
{
    Name->SetText(goods.name());
    Des->SetText(goods.description());
    TypeName->SetText(Localization::Get("TipsType" + std::to_string(goods.tipstype)));
    ShowIcon(Icon, goods.icon());
    Name->SetColour(UIManager::GetQualityColor(goods.quality));
    PlaceAt(target);
}
