#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/battle.h"
#include "protocol/messages/lobby/battle_room.h"

// The lobby's main screen as the session knows it. PanelGameLobby derives from this.
class LobbyScreen : public SkeinPanel {
public:
    // A button of the strip of the role's battles.
    enum class BattleButton { RoleBattle = 1, GangBattle = 2, ActiviteBattle = 3, TiantiBattle = 4, None = 5 };

    virtual void UpdateRoleInfo() = 0;
    virtual void SetBlurFilterSize(float size) = 0;
    void Show(bool isShow);
    virtual void OnReturnLobbyClick() = 0;

    // The strip of the role's battles.
    virtual void RequestDoingBattleCopy() = 0;
    // A reward of the league waits behind its button.
    virtual void SetHasReward(bool hasReward) = 0;
    virtual Shared<RoleDoingBattlecopyListRep::Data> GetBattleListData() = 0;
    virtual Shared<LobbyBattlecopyBean> GetBattleState(BattleButton button) = 0;
    // One battle at a time, besides those of the alliance: the role has another one.
    virtual bool IsBattleLock(BattleButton button) = 0;
    // False when the role is in no such battle.
    virtual bool ReturnBattleByInstanceID(int32_t id) = 0;
    virtual void UpdateCardMenuData() = 0;

    // The battles on offer. The type is that of ChooseBattleTypeReq, the other one a BattleTab; 0 for all.
    virtual void RequestBattleList(int32_t type, int32_t roleBattleType) = 0;
    // One that the role has just joined.
    virtual void ShowRoom(const LobbyJoinRoomRep::Data& room) = 0;

    // None before the login, and in a battle.
    static Ref<LobbyScreen> Current() { return current; }
    static void Set(Ref<LobbyScreen> screen) { current = screen; }

private:
    static inline Ref<LobbyScreen> current;
};
