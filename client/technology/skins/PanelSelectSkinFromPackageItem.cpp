/*
 * Draws one kind of goods in the list of PanelSelectSkinFromPackage, with its name, icon, number
 * held and number needed. SetData stores the values and the callback, and a click passes the goods
 * id back through it. The item does not mark itself on a click; its owner does that with
 * OnRefreshSelectedState.
 */
#include "client/technology/skins/PanelSelectSkinFromPackageItem.h"

#include "client/core/ConfigSets.h"
#include "client/technology/skins/SkinGoods.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/widgets/Button.h"

PANEL(PanelSelectSkinFromPackageItem, nodes(GGoodsName, GCurValueText, GNeedValueText, GItemLoader), clicks(),
      controllers(Val1_color, Number_format));

void PanelSelectSkinFromPackageItem::SetData(int32_t goodsId, int32_t curNum, bool isSelected,
                                             std::function<void(int32_t)> selected)
{
    _goodsId = goodsId;
    _curNum = curNum;
    _selectedCallback = std::move(selected);
    // Set on the button at once and not in UpdateView, so the mark can change later without a
    // redraw.
    OnRefreshSelectedState(isSelected);
    SkeinPanel::SetData();
}

void PanelSelectSkinFromPackageItem::Start()
{
    Panel->onClick.Add(this, &PanelSelectSkinFromPackageItem::OnClick);
    SetStart();
}

void PanelSelectSkinFromPackageItem::OnRefreshSelectedState(bool isSelected)
{
    Panel.As<ui::Button>()->SetSelected(isSelected);
}

void PanelSelectSkinFromPackageItem::UpdateView()
{
    const Goods* goods = Config<TGoods>().Get(_goodsId);
    if (!goods) return;
    const bool isFragment = GoodsManager::IsFragment(_goodsId);
    // Same pages as in the details of the owner: 2 for no fragment, else 1 for enough and 0 for
    // too few.
    SetPage("Val1_color", !isFragment ? 2 : SkinGoods::IsEnough(*goods, _curNum));
    SetPage("Number_format", isFragment);
    GGoodsName->SetText(goods->name());
    GGoodsName->SetColour(UIManager::GetQualityColor(goods->quality));
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)->SetData(_goodsId, 0, false);
    GCurValueText->SetText(std::to_string(_curNum));
    GNeedValueText->SetText(std::to_string(static_cast<int32_t>(goods->vVal)));
}
