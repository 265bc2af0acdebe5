#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/battle/troops/ETroopTabType.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/ls/army_stock.h"
#include "protocol/messages/ls/supplyArmy.h"

class PanelFormationTroop;
class PanelRefillTroop;
class PanelTroopsExpand;
class PanelTroopsList;

// The troops in a base, a factory or a carrier: who is there, and what the player can do with them.
class PanelTroopsMain : public PanelTabs, public OpensWith<int32_t> {
public:
    Ref<ui::Container> TitleResourceCom;
    void OnCloseClick(ui::Event&) { Close(); }

    // One of ETroopTabType. The troops are those in the selected object, also when the player selects another one.
    void SetData(int32_t curSelectedTab) override;

    const PickInfo& Place() const { return _pi; }
    int32_t CurSelectedTab() const { return _curSelectedTab; }
    // 0 before the server has told it.
    int32_t CurBuildingLevel() const { return _data ? _data->buildingLevel : 0; }
    // The lowest level at which such a building refills troops; -1: none does.
    int32_t OpenFillupLevel() const { return _openFillupLevel; }
    bool IsOwn() const;
    bool IsGangCity() const;
    bool IsCarrier() const;
    bool IsOwnTroopBase() const { return !IsCarrier() && IsOwn(); }
    bool IsOtherTroopBase() const { return !IsCarrier() && !IsOwn() && !IsGangCity(); }

    // Asks who is there.
    void SendStockReq();
    using SkeinPanel::Close;

protected:
    void OnCreate() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnTabChanged() override;

private:
    int32_t FindOpenFillupLevel() const;
    void ShowKind();
    void OnStockInfoRep(const Shared<StockInfoRep::Data>& reply);
    template <class Reply>
    void OnQueueChanged(const Reply& reply);
    void OnTroopsQueneRes(const Shared<SupplyArmyListRep::Data>& reply);

    PickInfo _pi;
    Shared<StockInfoRep::Data> _data;
    Shared<SupplyArmyListRep::Data> _expandData;
    bool _hadRefreshFillup = false, _hadRefreshLevelup = false;
    int32_t _curSelectedTab = e_troopList;
    int32_t _openFillupLevel = -1;
    Ref<PanelTroopsList> _csPanelTroopsList, _csPanelTroopsGangList;
    Ref<PanelFormationTroop> _csPanelFormationTroop;
    Ref<PanelRefillTroop> _csPanelRefillTroop;
    Ref<PanelTroopsExpand> _csPanelTroopsExpand;
};
