/*
 * Shows a line of dialogue with a portrait and goods, hides on a tap and then runs the callback.
 */
#include "client/battle/hud/PanelDialogBox.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/goods.h"

PANEL(PanelDialogBox, nodes(Lbldialogue, Lblnum, Goods, TexHotGirl));

void PanelDialogBox::SetData(PanelDialogBoxData data, std::function<void()> closed)
{
    _data = std::move(data);
    _callback = std::move(closed);
    Panel->SetVisible(true);
    SkeinPanel::SetData();
}

void PanelDialogBox::Start()
{
    Panel->onClick.Add(this, &PanelDialogBox::OnCloseClick);
    SetStart();
}

void PanelDialogBox::UpdateView()
{
    Lbldialogue->SetText(ui::Marked{_data.dialogue});
    TexHotGirl->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, _data.humanIcon));
    // Unknown goods leave the former icon in place; the number is written all the same.
    if (const qv::Goods* goods = GoodsManager::GetGoods(_data.goodsId))
        Goods->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, goods->icon()));
    Lblnum->SetText("x" + std::to_string(_data.goodsNum));
}

void PanelDialogBox::OnCloseClick(ui::Event&)
{
    // Hidden before the callback runs, so a callback that shows the next dialogue through SetData
    // does not see it vanish again.
    Panel->SetVisible(false);
    _callback();
}
