#pragma once

#include "client/shop/officers/PanelOfficersShopItem.h"
#include "client/ui/boxes/ConsumeData.h"
#include "protocol/messages/lobby/officer.h"
#include "toolkit/widgets/List.h"

#include <map>

enum class Asking;

// The officers that are on sale now: for money, gems or gold.
class PanelOfficersShopMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;

protected:
    // Asks who serves the role each time it is shown.
    void OnEnable() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnDisable() override;

private:
    void RequestOfficers(Asking how);
    void OnLobbyOfficerRep(const LobbyOfficerRep::Data& reply);
    OfficerOffer OfferOf(const OfficerInfoNew& officer) const;

    void ShowDetail(const OfficerInfoNew& officer, const OfficerOffer& offer);
    void Buy(const OfficerInfoNew& officer, const OfficerOffer& offer);
    void OnBought(int32_t officer);

    // What unlocks the officer, once the role has enough of it.
    std::optional<ConsumeData> FragmentsFor(const OfficerInfoNew& officer) const;

    std::map<int32_t, Shared<OfficerInfo>> _owned; // by id
    Map<int32_t, int32_t> _fragments;              // by officer
};
