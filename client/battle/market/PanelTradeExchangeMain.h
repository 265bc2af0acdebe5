#pragma once

#include "client/battle/market/PanelTradeExchangeItem.h"
#include "client/ui/panels/OpensWith.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// The market of a city or a trading post: a few wares, each to be had once, until the offer changes. The player can
// have a new offer earlier.
class PanelTradeExchangeMain : public SkeinPanel, public OpensWith<MapObjId, std::function<void()>> {
public:
    Ref<ui::Text> GLevelText, GRefreshTimeText, GConsumeText;
    Ref<ui::List> GItemList;
    Ref<ui::Button> GRefreshBtn;
    Ref<ui::Loader> GConsumeItemLoader;
    Ref<ui::Container> GTitleResCom;
    void OnRefreshBtnClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    // Without it the market is the selected object.
    void SetData(MapObjId mapObjId, std::function<void()> onCloseAction) override;

protected:
    void OnCreate() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Ware = PanelTradeExchangeItem::Ware;

    void RequestInfo();
    void OnTradingMarketInfoRes(const Shared<TradingMarketInfoRes::Data>& reply);
    void ShowWares();
    void ShowRefresh();

    void Choose(const Ware& ware);
    void RequestBuyGoods(const Ware& ware);
    void OnBought(const Ware& ware);

    // How many of the items that pay for a new offer the player lacks.
    int32_t NeedItemNum() const { return _data->costNum - _data->maxNum; }
    void OnRefreshPrice(const TradingMarketRefreshDiamondRes::Data& reply);
    void RequestRefresh(int32_t diamonds);

    MapObjId _mapObjId;
    std::function<void()> _onCloseAction;
    Shared<TradingMarketInfoRes::Data> _data;
    Timer _nextRequest;
};
