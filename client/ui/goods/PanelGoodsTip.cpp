/*
 * Fills a tip with an item's name, kind, description and icon, and places it by the container that
 * was pointed at. PanelPartGoods opens it on a click.
 */
#include "client/ui/goods/PanelGoodsTip.h"

#include "client/core/texts/Localization.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelGoodsTip, nodes(Bg, Name, TypeName, Des, Icon), clicks(OnCloseClick));

void PanelGoodsTip::SetData(const Goods& shown, Ref<ui::Container> pointedAt)
{
    // A copy, since the panel that opened the tip may get other goods meanwhile.
    _goods = shown;
    _target = pointedAt;
    SkeinPanel::SetData();
}

void PanelGoodsTip::UpdateView()
{
    Name->SetText(_goods.name());
    Des->SetText(_goods.description());
    // The kind is a text key made from a number: 3 looks up TipsType3.
    TypeName->SetText(Localization::Get("TipsType" + std::to_string(_goods.tipstype)));
    ShowIcon(Icon, _goods.icon());
    Name->SetColour(UIManager::GetQualityColor(_goods.quality));
    PlaceAt(_target);
}
