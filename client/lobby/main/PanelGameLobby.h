/*
 * Declares the main screen and its implementation of LobbyScreen, through which other code reaches
 * the lobby. It draws the role itself but leaves battles to two helpers: _strip holds the state of
 * the role's battles and _battles shows lists and rooms. The forwarding overrides check neither
 * helper, so they may be used only after OnCreate and Start have set them.
 */
#pragma once

#include "client/lobby/strip/PanelGameLobbyBattleState.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/player/RedPoints.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"

// A forward declaration is enough for the Ref below; the .cpp includes the full class.
class PanelBattleList;

// The lobby's main screen: who plays, what the role owns, the four kinds of battles, and the way to every other window.
class PanelGameLobby : public LobbyScreen {
public:
    Ref<ui::Loader> Effect, Head;
    Ref<ui::Button> Avatar;
    Ref<ui::Text> RoleName, LbRank, PingText;
    Ref<ui::Label> LbLevel;
    Ref<ui::ProgressBar> ExpBar;
    Ref<ui::List> MedalList;
    Ref<ui::Button> Chat, GMailBtn, GMoreFuncBtn, TechBtn, GOfficerBtn, PolicyBtn, JoinGang;
    Ref<ui::Button> BattleField, Events, MatchMaking, Tournament;
    // Start attaches a script of its own to each of these.
    Ref<ui::Container> ChatLines, BattleList, TitleResourceCom, MarqueeCom, ActivityEntries, GAssemblyEntry, FriendCom;

    void OnBattleBtnClick(ui::Event& event);
    void OnChatClick(ui::Event& event);
    void OnMailClick(ui::Event& event);
    void OnBgClick(ui::Event& event);
    void OnFriendsClick(ui::Event& event);
    void OnSettingClick(ui::Event& event);
    void OnGangClick(ui::Event& event);
    void OnOfficerClick(ui::Event& event);
    void OnTechClick(ui::Event& event);
    void OnTechTreeClick(ui::Event& event);
    void OnPolicyClick(ui::Event& event);
    void OnShopClick(ui::Event& event);
    void OnAccountClick(ui::Event& event);
    void OnMedalClick(ui::Event& event);
    void OnEventsClick(ui::Event& event);
    void OnBagClick(ui::Event& event);

    // Does nothing before Start or without role data, so events may call it early.
    void UpdateRoleInfo() override;
    void SetBlurFilterSize(float size) override;
    void OnReturnLobbyClick() override;

    // From here to UpdateCardMenuData the calls go straight to the strip, which owns the list of
    // running battles; this class keeps no copy that could grow stale.
    void RequestDoingBattleCopy() override { _strip->RequestDoingBattleCopy(); }
    void SetHasReward(bool hasReward) override { _strip->SetHasReward(hasReward); }
    Shared<RoleDoingBattlecopyListRep::Data> GetBattleListData() override { return _strip->Data(); }
    Shared<LobbyBattlecopyBean> GetBattleState(BattleButton button) override { return _strip->GetBattleState(button); }
    bool IsBattleLock(BattleButton button) override { return _strip->IsBattleLock(button); }
    bool ReturnBattleByInstanceID(int32_t id) override { return _strip->ReturnBattleByInstanceId(id); }
    void UpdateCardMenuData() override { _strip->UpdateCardMenuData(); }
    // This and ShowRoom go to _battles instead, which exists only from Start on.
    void RequestBattleList(int32_t type, int32_t roleBattleType) override;
    void ShowRoom(const LobbyJoinRoomRep::Data& room) override;

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    // Takes the event's arguments only to match its signature.
    void OnHasNewChanged(int64_t channel, bool hasNew);
    void UpdateMedalView();
    void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role);
    void OnLobbyRoleInfoRep(const LobbyRoleInfoRep::Data& role);
    // Built anew on each call from the current buttons.
    RedPoints GetRedPoints() const;
    void UpdateRedPoints();
    void ShowPingText(int32_t ping);
    void OnEnterSelectBattle();
    void OnLeaveSelectBattle();

    // Set in OnCreate.
    Ref<PanelGameLobbyBattleState> _strip;
    // Set in Start, and given _strip there.
    Ref<PanelBattleList> _battles;
};
