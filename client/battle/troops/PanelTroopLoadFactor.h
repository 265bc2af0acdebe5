#pragma once

#include "client/battle/troops/TroopCards.h"
#include "client/ui/panels/SkeinPanel.h"

// What one carrier has aboard. The player sends troops out of it, or disbands them.
class PanelTroopLoadFactor : public SkeinPanel {
public:
    Ref<ui::List> GTroopsList;
    Ref<ui::Text> GCapacilyText, GSelectedCountText;
    void OnSelectedAllClick(ui::Event& event);
    void OnLanchOutClick(ui::Event& event);
    void OnDisbandBtnClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    // `launched`: troops leave for the map. `disbanded`: the window closes, and some have been disbanded meanwhile.
    void SetData(const MapObjId& carrier, std::function<void()> launched, std::function<void()> disbanded);

protected:
    void OnCreate() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnStockInfoRep(const Shared<StockInfoRep::Data>& reply);
    void RefreshSelected();

    MapObjId _mapObjId;
    Shared<StockInfoRep::Data> _stockInfo;
    std::function<void()> _onLanchOutCallback, _onDisbandCallback;
    bool isHaveDisband = false;
    TroopCards _cards;
};
