#pragma once

#include "client/officers/bag/PanelBagGoods.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

// What the player owns, by kind. Goods are used, sold and taken apart here.
class PanelBagMain : public SkeinPanel {
public:
    Ref<ui::Container> TabCom, TitleResourceCom;
    Ref<ui::Button> DailyTabBtn, TimePolicyTabBtn, CosmeticTabBtn, EventTabBtn, OthersTabBtn, UseBtn;
    Ref<ui::List> ItemList;
    Ref<ui::Text> GoodNameText, GoodNumText, GoodNeedNumText, GoodUnitPriceText, GoodLimitTimeText;
    Ref<ui::RichText> GGoodDescText;
    Ref<ui::Loader> GoodIconLoader;
    void OnUseClick(ui::Event& event);
    void OnSaleClick(ui::Event& event);
    void OnDismantleClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    // In the order of the tabs, from 1; the goods' table names them.
    enum E_BagTabType { e_daily = 1, e_timePolicy, e_cosmetic, e_eventItem, e_other };

    void OnLobbyBagListRep(const LobbyBagListRep::Data& reply);
    void ShowHorns() const;
    std::vector<Shared<OfficerBagBean>> ItemsOfTab() const;
    void ShowItems(const std::vector<Shared<OfficerBagBean>>& items);

    void SelectedCallback(int32_t itemId);
    void RefreshSelectedPanel();
    void ShowFragments(const Goods& goods);

    // Of what was used or sold. The purse shows it before the lobby tells it anew.
    void OperateGoodsCallback(int32_t money, int32_t diamond = 0, int32_t exp = 0);
    void UseGoodsCallback(const Goods& used, const LobbyExchangeGoodsRep::Data& reply);

    std::vector<Shared<OfficerBagBean>> _allItems;
    Shared<OfficerBagBean> _selectedItem; // none when the tab is empty
    bool _needSynRole = false;
};
