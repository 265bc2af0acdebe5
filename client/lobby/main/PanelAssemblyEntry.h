#pragma once

#include "client/lobby/main/E_AssemblyEntryState.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/freefight.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct LeagueMatchTime;
}

// The main screen's entry for assembly battles: matches at a fixed time, for which a role registers. It is there while
// the role can register or takes part in one.
class PanelAssemblyEntry : public SkeinPanel {
public:
    Ref<ui::Text> BattleNameText, LeftTimeText;
    void OnPlayInstructionsClick(ui::Event& event);

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;

private:
    void OnEntryClick(ui::Event& event);
    void Request();
    void AskWhenItBegins();
    void OnLobbyFreeFightRegisterRes(const LobbyFreeFightRegisterRes::Data& reply);
    void OnRoleDoingBattlecopyListRep(const RoleDoingBattlecopyListRep::Data& reply);
    E_AssemblyEntryState FindState() const;
    // With the key of what ends then.
    void ShowTime(const char* text, const std::string& until);
    void ShowFailureCompensation();

    // The match for which the role has registered, or whose registration has failed. 0: none.
    int32_t _registerId = 0;
    bool _hasFailed = false;
    // The battle that has been made of it, or none.
    Shared<LobbyBattlecopyBean> _lobbyBattlecopyBean;
    Timer _begins;
};
