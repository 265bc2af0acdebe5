#pragma once

#include "client/battle/transport/PanelPlayerCityDialog.h"
#include "client/battle/transport/TransportCargo.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"

#include <set>

class PanelTransportAddResItem;
class PanelTransportMain;

// A new transport line: from where, to where, how often and with what. Three pages of the transport window: for lines
// between the player's cities, for gifts to others, and for the nuclear city.
class PanelTransportAddPage : public SkeinPanel {
public:
    Ref<ui::Button> GOriginBtn, GTargetBtn, GTypeBtn, GCreateBtn;
    Ref<ui::List> GResList, GAddList;
    Ref<ui::Text> GTransTeam, GCostText, GWeightText, GTimeText;
    Ref<ui::Label> GPromptLabel;
    void OnSelectSrcCityClick(ui::Event& event);
    void OnSelectDistCityClick(ui::Event& event);
    void OnSelectRateClick(ui::Event& event);
    void OnConfirmClick(ui::Event& event);

    // The player has come to this page. The type is one of TransType's.
    void SetData(const Ref<PanelTransportMain>& csMain, int32_t transType);

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;

private:
    using City = PanelPlayerCityDialog::City;
    using Cities = PanelPlayerCityDialog::Cities;
    using SelectSide = PanelPlayerCityDialog::SelectSide;

    bool IsNuclear() const;
    // What it takes is paid by the alliance.
    bool IsFromGangCity() const;
    bool IsNuclearCityFull() const;

    void RequestCities();
    void OnPlayerCityListRes(const PlayerCityListRes::Data& reply);
    Cities CitiesOf(SelectSide side) const;
    std::string NameOf(const MapObjId& city) const;
    void ChooseCity(SelectSide side, Cities others);
    void OnSelectSrcCityCallBack(const City& city);
    void OnSelectDistCityCallBack(const City& city);

    void RequestLine(bool showGoods);
    void OnTransportGetLineInfoRes(const TransportGetLineInfoRes::Data& reply);

    void ShowGoods();
    void ShowLoad();
    bool Load(int32_t goodsId, int32_t count);
    void ShowRate();

    Ref<PanelTransportMain> _csMain;
    int32_t _transType = 0;
    std::optional<MapObjId> _srcCityId, _distCityId;
    PlayerCityListRes::Data _cities;
    TransportCargo _cargo;
    std::vector<Ref<PanelTransportAddResItem>> _offered;
    int32_t _rate = -1; // -1: once
};
