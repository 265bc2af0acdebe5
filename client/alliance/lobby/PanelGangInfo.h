#pragma once

#include "client/names.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/gang_member.h"

class PanelGangDetail;
class PanelLobbyGangDetail;
class PanelLobbyGangMember;

// Any alliance, wherever its name stands: what the lobby knows of it and, in a battle, how it does there. Who is in
// none can ask to join it.
class PanelGangInfo : public PanelTabs, public OpensWith<int64_t, bool> {
public:
    Ref<ui::Container> TitleResourceCom;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int64_t gangId, bool isShowBattleTab) override;

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;
    void OnTabChanged() override;

private:
    enum Tab { Battlefield, Lobby, Members };

    void OnLogicGangMembersRep(const LogicGangMembersRep::Data& reply);
    void OnLobbySelfGangInfoRep(const LobbySelfGangInfoRep::Data& reply);
    void OnApply(const BattlefiedlApproveGangRes::Data& answer);
    void OnJoinCallback();
    void Refresh();

    int64_t _gangId = 0;
    bool _isShowBattleTab = true;
    Shared<LobbySelfGangInfoRep::Data> _record; // none before the lobby has told
    Ref<PanelLobbyGangDetail> _panelLobbyGangDetail;
    Ref<PanelGangDetail> _panelGangDetail;
    Ref<PanelLobbyGangMember> _panelLobbyGangMember;
};
