#pragma once

#include "client/names.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/lobby/gang.h"

class PanelGangBattle;
class PanelLobbyGangDetail;
class PanelLobbyGangLog;
class PanelLobbyGangMember;
class PanelLobbyGangPrivilege;

// The player's own alliance in the lobby. Hidden until the lobby has told of it, and gone when the player is in none.
class PanelLobbyManageGang : public PanelTabs, public OpensWith<int64_t> {
public:
    void OnCloseClick(ui::Event&) { Close(); }

    enum SelectType { MyGang, GangMember, MyGangLog, GangApproval, Privilege, GangBattle };
    void SetData(int64_t gangId) override;
    void JumpTab(int32_t index);
    // Something of it has changed: asks for it again.
    void Refresh();

protected:
    void Start() override;
    void OnTabChanged() override;

private:
    void OnLobbySelfGangInfoRep(const LobbySelfGangInfoRep::Data& reply);

    int32_t _selectType = MyGang;
    int64_t _gangId = 0;
    Shared<LobbySelfGangInfoRep::Data> _myGangData; // none before the lobby has told
    Ref<PanelLobbyGangDetail> _panelLobbyGangDetail;
    Ref<PanelLobbyGangMember> _gangMember;
    Ref<PanelLobbyGangLog> _gangLogPanel;
    Ref<PanelLobbyGangPrivilege> _gangPrivilegePanel;
    Ref<PanelGangBattle> _gangBattle;
};
