#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// What the player's cities and those of his alliance have and make, and where it can go.
class PanelInternalAffarisCity : public SkeinPanel {
public:
    Ref<ui::List> GTabList, GCityItemList, GGanglogList;
    Ref<ui::Text> GNameText, GLevelText, GPosText;
    Ref<ui::Text> GMoneyNumText, GSteelNumText, GRubberNumText, GOilNumText, GPeopleNumText;
    Ref<ui::Button> GCapitalBtn;
    void OnSetCapitalClick(ui::Event& event);
    void OnBuyProtectClick(ui::Event& event);
    void OnTransportResourceClick(ui::Event& event);
    void OnConvertResourceClick(ui::Event& event);
    void OnDonateResourceClick(ui::Event& event);
    void OnAllotResourceClick(ui::Event& event);

protected:
    void Start() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    void SendCityAndResReq();
    // For windows that may have changed something when they close.
    std::function<void()> WhenClosed();
    void OnCityAndResRep(const CityAndResRep::Data& reply);
    void SetRightData();
    void SetMyCityDetailData();
    void SetResourceInfo(const CityOutputInfo2& output);
    void ShowStock(const Ref<ui::Text>& text, int32_t goods) const;
    void SetCapitalCD();
    // Asks whether the building may be used now.
    void Check(const MapObjId& building, const char* noBuilding, std::function<void(int32_t code)> answered);
    void Transport(const MapObjId& building, const char* noBuilding, int32_t tab);

    CityAndResRep::Data _data;
    std::vector<Shared<CityBean>> _cityinfoList; // in the order of the tabs
    Shared<CityBean> _curSelected;
};
