/*
 * Declares a panel that takes the lobby's officer reply, works out an offer from an officer's
 * info, and passes the two as a pair to showing details and to buying; the officers already owned
 * are kept apart from those on sale.
 */
#pragma once

#include "client/shop/officers/PanelOfficersShopItem.h"
#include "protocol/messages/lobby/officer.h"
#include "toolkit/widgets/List.h"

#include <map>

// The officers that are on sale now: for money, gems or gold.
class PanelOfficersShopMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnDisable() override;

private:
    void OnLobbyOfficerRep(const LobbyOfficerRep::Data& reply);
    OfficerOffer OfferOf(const OfficerInfoNew& officer) const;

    void ShowDetail(const OfficerInfoNew& officer, const OfficerOffer& offer);
    void Buy(const OfficerInfoNew& officer, const OfficerOffer& offer);
    void OnBought(int32_t officer);

    std::map<int32_t, Shared<OfficerInfo>> _owned; // by id
};
