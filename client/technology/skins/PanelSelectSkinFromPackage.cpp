/*
 * Lets the player spend goods from the bag on one requested skin. The bag reply is filtered into
 * _bagData, and the list and the details are both drawn from that map and _selectedGoods. A use
 * sends an exchange request, and its reply runs the callback, opens the popup for the skin and
 * closes this panel.
 */
#include "client/technology/skins/PanelSelectSkinFromPackage.h"

#include "client/core/ConfigSets.h"
#include "client/technology/skins/PanelGetSkinShow.h"
#include "client/technology/skins/SkinGoods.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"

#include <algorithm>

PANEL(PanelSelectSkinFromPackage,
      nodes(GItemList, GGoodsName, GCurValueText, GNeedValueText, GDesc, GItemLoader, GUseNumInput),
      clicks(OnSubClick, OnAddClick, OnMaxClick, OnUseClick, OnCloseClick),
      controllers(NumberBTN_Show, Val1_Color, NoGoods, Val_show));

void PanelSelectSkinFromPackage::SetData(int32_t requestSkinId, std::function<void()> callback)
{
    _requestSkinId = requestSkinId;
    _callback = std::move(callback);
    SkeinPanel::SetData();
}

void PanelSelectSkinFromPackage::Start()
{
    // What is typed is read back and clamped: with 5 in the bag, 12 becomes 5 and unreadable text
    // becomes 1.
    GUseNumInput->onChange.Add(this, [this](ui::Event&) { SetOperateNum(OperateNum()); });
    SetProtocol();
    SetStart();
}

void PanelSelectSkinFromPackage::SendProtocol()
{
    AskToShow<LobbyBagListReq, LobbyBagListRep>(this, {}, &PanelSelectSkinFromPackage::OnLobbyBagListRep);
}

void PanelSelectSkinFromPackage::OnLobbyBagListRep(const LobbyBagListRep::Data& reply)
{
    // Built anew from each reply, so goods that are used up drop out.
    _bagData.clear();
    for (const auto& item : reply.itemList)
        if (SkinGoods::Find(*item, _requestSkinId)) _bagData[item->itemId] = item->itemNum;
    // A choice that is still in the bag survives a new reply. Otherwise the first entry is taken,
    // or 0 when nothing fits the skin.
    if (!_bagData.contains(_selectedGoods)) _selectedGoods = _bagData.empty() ? 0 : _bagData.begin()->first;
    UpdateAfterProtocol();
}

void PanelSelectSkinFromPackage::UpdateView()
{
    _csItemList.clear();
    // True when there are goods, false when the bag has none for this skin.
    SetPage("NoGoods", !_bagData.empty());
    SkeinTools::SetGListData<PanelSelectSkinFromPackageItem>(
        GItemList, _bagData, [this](auto& item, const auto& goods, int32_t) {
            item.SetData(goods.first, goods.second, goods.first == _selectedGoods, [this](int32_t id) { Select(id); });
            _csItemList.push_back(Ref(&item));
        });
    ShowSelected();
}

void PanelSelectSkinFromPackage::Select(int32_t goodsId)
{
    _selectedGoods = goodsId;
    // Only the marks change here, so the list need not be built again.
    for (const auto& item : _csItemList)
        item->OnRefreshSelectedState(item->GoodsId() == goodsId);
    ShowSelected();
}

void PanelSelectSkinFromPackage::ShowSelected()
{
    const Goods* goods = Config<TGoods>().Get(_selectedGoods);
    if (!goods) return;
    const bool isFragment = GoodsManager::IsFragment(goods->id);
    // Page 2 is for goods that are no fragments. Fragments get 1 when there are enough of them and
    // 0 when not.
    SetPage("Val1_Color", !isFragment ? 2 : SkinGoods::IsEnough(*goods, NumOfSelected()));
    SetPage("Val_show", isFragment);
    SetPage("NumberBTN_Show", !isFragment);
    GGoodsName->SetText(goods->name());
    GGoodsName->SetColour(UIManager::GetQualityColor(goods->quality));
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)->SetData(goods->id, 0, false);
    GCurValueText->SetText(std::to_string(NumOfSelected()));
    GNeedValueText->SetText(std::to_string(static_cast<int32_t>(goods->vVal)));
    GDesc->SetText(goods->description());
    // Fits the number to the new choice: going from goods with 8 to goods with 3 turns an 8 into
    // 3.
    SetOperateNum(OperateNum());
}

// --- How many

int32_t PanelSelectSkinFromPackage::NumOfSelected() const
{
    const int32_t* num = _bagData.Get(_selectedGoods);
    return num ? *num : 0;
}

int32_t PanelSelectSkinFromPackage::OperateNum() const
{
    return config::ReadInt(GUseNumInput->GetText()).value_or(0);
}

void PanelSelectSkinFromPackage::SetOperateNum(int32_t num)
{
    // The inner max keeps the upper bound at 1 or more, since std::clamp is undefined when it lies
    // below the lower one. With none in the bag the field shows 1.
    GUseNumInput->SetText(std::to_string(std::clamp(num, 1, std::max(1, NumOfSelected()))));
}

void PanelSelectSkinFromPackage::OnUseClick(ui::Event&)
{
    const Goods* goods = Config<TGoods>().Get(_selectedGoods);
    if (!goods) return;
    const bool isFragment = GoodsManager::IsFragment(goods->id);
    // Fragments ignore the input field and go by vVal, capped by what is held: a need of 30 sends
    // 30 out of 45, but 12 out of 12.
    const int32_t num = isFragment ? std::min(static_cast<int32_t>(goods->vVal), NumOfSelected()) : OperateNum();
    Ask<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>(this, {.goodId = goods->id, .goodNum = num},
                                                      &PanelSelectSkinFromPackage::OnLobbyExchangeGoodsRep);
}

void PanelSelectSkinFromPackage::OnLobbyExchangeGoodsRep(const LobbyExchangeGoodsRep::Data&)
{
    // The reply is not for this panel, which closes below, but for listeners such as
    // PanelTechSkinAtlas.
    LobbyRequest<LobbyBagListReq>();
    _callback();
    UIManager::Instance()->AddPopupPanel<PanelGetSkinShow>()->SetData(_requestSkinId);
    Close();
}
