#pragma once

#include "client/officers/OfficerListPage.h"
#include "protocol/messages/ls/role_officer.h"

#include <optional>

// The alliance's cities with the officers that its members have sent there. Everybody may send one in a battle.
class PanelGangOfficerMain : public OfficerListPage {
public:
    static constexpr size_t OFFICERSIZE = 2; // of a city

    Ref<ui::List> GItemList, GOwnerList;

    // Each time the player comes to this page.
    void Refresh() { SendProtocol(); }
    void ShowDescDialog();

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void RequestCities();
    void OnCities(const QueryAllGangOfficerRep::Data& reply);
    void OnOfficers(const LogicOfficerRep::Data& reply);
    void ShowCities();
    void RefreshOwnerOfficerList();
    const GangOffersList* SelectedCity() const;
    bool IsSelected(const OfficerInfo& officer) const;

    void Dispatch(int32_t officer);
    void SendOfficer(int32_t officer, int32_t city);
    void OnSent(int32_t officer);

    std::optional<QueryAllGangOfficerRep::Data> _data;
    std::optional<LogicOfficerRep::Data> _officerData;
    int32_t _curCityId = 0;
};
