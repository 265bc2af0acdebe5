#pragma once

#include "client/officers/OfficerListPage.h"
#include "protocol/messages/lobby/officer.h"

// All officers that there are, with the levels of those that a role owns.
class PanelOwnerOfficerMain : public OfficerListPage {
public:
    // While there is one.
    static inline Ref<PanelOwnerOfficerMain> instance;

    Ref<ui::List> GItemList;
    void OnBuyClick(ui::Event& event);

    // Whose officers; 0 for the player's own.
    void SetData(int64_t targetId);
    bool IsOther() const { return _targetId != 0; }
    // The own role's, as the lobby tells them. In a battle the officers are those of the battle.
    void OnLobbyOfficers(const LobbyOfficerRep::Data& reply);
    void RequestBattleOfficers();

protected:
    void OnCreate() override { instance = Ref(this); }
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void Show(const OwnedOfficers& officers);

    int64_t _targetId = 0;
    OwnedOfficers _serverList;
};
