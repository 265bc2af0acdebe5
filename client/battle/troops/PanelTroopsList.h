#pragma once

#include "client/battle/troops/TroopCards.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/supplyArmy.h"
#include "toolkit/widgets/Button.h"

class PanelTroopsMain;

// Who is in a base or aboard a carrier: the player's own troops, or those of allies. A page of the troops window.
class PanelTroopsList : public SkeinPanel {
public:
    Ref<ui::Text> CapacityValueLabel, SelectNumValueLabel;
    Ref<ui::Button> AutoBtn;
    Ref<ui::List> TroopsList;
    void OnSelectAllClick(ui::Event& event);
    void OnLaunchClick(ui::Event& event);
    void OnExpelBtnClick(ui::Event& event);
    void OnDisbandBtnClick(ui::Event& event);
    void OnViewLoadingClick(ui::Event& event);
    void OnExpandClick(ui::Event& event);

    // `expandData`: what can be expanded; none where nothing can. `titleChange` is the window's kind of building.
    void SetData(const Shared<StockInfoRep::Data>& data, const Shared<SupplyArmyListRep::Data>& expandData,
                 const Ref<PanelTroopsMain>& troopsMain, bool isGangTroopsTab, int32_t titleChange);

protected:
    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void UpdateView() override;

private:
    void RequestStock();
    const TroopCards::Troops& Troops() const;
    const SupplyBean* FindSupply(const MapObjId& army) const;
    int32_t IsShowExpand(const StockBean& troop) const;
    void RefreshSelectNum();
    void OnAutoLaunchToggleChanged(ui::Event& event);
    void Unload(int32_t type);

    Ref<PanelTroopsMain> _csTroopsMain;
    bool _isGangTroops = false;
    int32_t _titleChange = 0;
    Shared<StockInfoRep::Data> _data;
    Shared<SupplyArmyListRep::Data> _expandData;
    TroopCards _cards;
};
