#include "client/battle/hud/PanelDialogBox.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/goods.h"

PANEL(PanelDialogBox, nodes(Lbldialogue, Lblnum, Goods, TexHotGirl));

void PanelDialogBox::SetData(PanelDialogBoxData data, std::function<void()> closed)
{
    _talks.push_back({std::move(data), std::move(closed)});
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
    if (_talks.empty()) return;
    const PanelDialogBoxData& data = _talks.front().data;
    Lbldialogue->SetText(ui::Marked{data.dialogue});
    TexHotGirl->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, data.humanIcon));
    if (const qv::Goods* goods = GoodsManager::GetGoods(data.goodsId))
        Goods->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, goods->icon()));
    Lblnum->SetText("x" + std::to_string(data.goodsNum));
}

void PanelDialogBox::OnCloseClick(ui::Event&)
{
    if (_talks.empty()) return;
    const auto closed = std::move(_talks.front().closed);
    _talks.pop_front();
    Panel->SetVisible(!_talks.empty());
    UpdateView();
    if (closed) closed();
}
