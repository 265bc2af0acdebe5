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
      nodes(GItemList, GGoodsName, GCurValueText, GNeedValueText, GDesc, GItemLoader, GUseNumInput, GUseBtn),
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
    GUseNumInput->onChange.Add(this, [this](ui::Event&) { FitOperateNum(); });
    SetProtocol();
    SetStart();
}

void PanelSelectSkinFromPackage::SendProtocol()
{
    AskToShow<LobbyBagListReq, LobbyBagListRep>(this, {}, &PanelSelectSkinFromPackage::OnLobbyBagListRep);
}

// The first one is chosen, and the lobby takes no parts while the whole skin lies there.
enum PlaceInList { Whole, Parts, TooFewParts };

static PlaceInList PlaceOf(const Goods& goods, int32_t num)
{
    return !GoodsManager::IsFragment(goods.id) ? Whole : SkinGoods::IsEnough(goods, num) ? Parts : TooFewParts;
}

void PanelSelectSkinFromPackage::OnLobbyBagListRep(const LobbyBagListRep::Data& reply)
{
    _bagData.clear();
    for (const PlaceInList place : {Whole, Parts, TooFewParts})
        for (const auto& item : reply.itemList)
            if (const Goods* goods = SkinGoods::Find(*item, _requestSkinId);
                goods && PlaceOf(*goods, item->itemNum) == place)
                _bagData[item->itemId] = item->itemNum;
    if (!_bagData.contains(_selectedGoods)) {
        _selectedGoods = _bagData.empty() ? 0 : _bagData.begin()->first;
        SetOperateNum(1);
    }
    UpdateAfterProtocol();
}

void PanelSelectSkinFromPackage::UpdateView()
{
    _csItemList.clear();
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
    SetOperateNum(1);
    for (const auto& item : _csItemList)
        item->OnRefreshSelectedState(item->GoodsId() == goodsId);
    ShowSelected();
}

void PanelSelectSkinFromPackage::ShowSelected()
{
    const Goods* goods = Config<TGoods>().Get(_selectedGoods);
    if (!goods) return;
    const bool isFragment = GoodsManager::IsFragment(goods->id);
    SetPage("Val1_Color", !isFragment ? 2 : SkinGoods::IsEnough(*goods, NumOfSelected()));
    SetPage("Val_show", isFragment);
    SetPage("NumberBTN_Show", !isFragment);
    GGoodsName->SetText(goods->name());
    GGoodsName->SetColour(UIManager::GetQualityColor(goods->quality));
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)->SetData(goods->id, 0, false);
    GCurValueText->SetText(std::to_string(NumOfSelected()));
    GNeedValueText->SetText(std::to_string(static_cast<int32_t>(goods->vVal)));
    GDesc->SetText(goods->description());
    FitOperateNum();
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
    GUseNumInput->SetText(std::to_string(std::clamp(num, 1, std::max(1, NumOfSelected()))));
    GUseBtn->SetEnabled(true);
}

// An empty field stays empty: the player is about to type another number.
void PanelSelectSkinFromPackage::FitOperateNum()
{
    GUseNumInput->GetText().empty() ? GUseBtn->SetEnabled(false) : SetOperateNum(OperateNum());
}

void PanelSelectSkinFromPackage::OnUseClick(ui::Event&)
{
    const Goods* goods = Config<TGoods>().Get(_selectedGoods);
    if (!goods) return;
    const bool isFragment = GoodsManager::IsFragment(goods->id);
    const int32_t num = isFragment ? std::min(static_cast<int32_t>(goods->vVal), NumOfSelected()) : OperateNum();
    Ask<LobbyExchangeGoodsReq, LobbyExchangeGoodsRep>(this, {.goodId = goods->id, .goodNum = num},
                                                      &PanelSelectSkinFromPackage::OnLobbyExchangeGoodsRep);
}

void PanelSelectSkinFromPackage::OnLobbyExchangeGoodsRep(const LobbyExchangeGoodsRep::Data&)
{
    if (_callback) _callback();
    UIManager::Instance()->AddPopupPanel<PanelGetSkinShow>()->SetData(_requestSkinId);
    Close();
}
