#pragma once

#include "client/lobby/strip/PanelGameLobbyBattleStateData.h"
#include "client/session/player/LobbyScreen.h"
#include "protocol/messages/gate/gate.h"
#include "protocol/messages/lobby/battle.h"
#include "toolkit/widgets/Button.h"

#include <array>

namespace qv {
struct Battlefield;
}

// The battles in which the role takes part, one on each of the main screen's four battle buttons. The way back into a
// battle, out of a queue, into a room and to a reward leads through here.
class PanelGameLobbyBattleState : public SkeinPanel {
public:
    using BtnType = LobbyScreen::BattleButton;
    using ButtonData = Shared<PanelGameLobbyBattleStateData>;

    struct Buttons {
        Ref<ui::Button> MatchMaking, BattleField, Events, Tournament;
    };
    void SetData(Buttons buttons);

    void OnBattleBtnClick(BtnType button);

    void RequestDoingBattleCopy();
    void SetHasReward(bool hasReward);
    // The last answer; none before it.
    const Shared<RoleDoingBattlecopyListRep::Data>& Data() const { return _data; }
    ButtonData GetData(BtnType button) const;
    Shared<LobbyBattlecopyBean> GetBattleState(BtnType button) const;
    void SetBattleState(BtnType button, Shared<LobbyBattlecopyBean> battle);
    void UpdateCardMenuData();

    // The role has a battle besides those of the alliance.
    bool CheckLockState() const;
    // Another one has to end before.
    bool IsBattleLock(BtnType button) const;
    // The league goes on: there is a registration or a round ahead.
    bool HasSeasonData() const;
    bool ReturnBattleByInstanceId(int32_t id);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    void OnRoleDoingBattlecopyListRep(const Shared<RoleDoingBattlecopyListRep::Data>& reply);
    void UpdateSeasonData();
    void UpdateTiantiData();

    bool HandleReturnBattleClick(BtnType button, const Shared<LobbyBattlecopyBean>& battle);
    bool OpenLeague();
    void AskToReturn(const Shared<LobbyBattlecopyBean>& battle, const Battlefield& battlefield);
    void EnterRoom(const Shared<LobbyBattlecopyBean>& battle, const Battlefield& battlefield, BtnType button);

    Routine KickSelf();
    void OnKickBattleFromLobbyRes(const KickBattleFromLobbyRes::Data&) { _waitsForKick = false; }

    Buttons _buttons;
    std::array<ButtonData, 4> _shown;
    Shared<RoleDoingBattlecopyListRep::Data> _data;
    bool _isKickSelf = false;
    bool _waitsForKick = false;
};
