/*
 * Declares the profile panel of a single role. SetData names the role and hands over a callback,
 * the click handlers answer the buttons, and the Show methods each cover one part of the view. Two
 * replies are kept side by side, one about the role and one about its battle, so the parts can be
 * drawn from stored data.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/login.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/ls/gang.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

// Who a role is: its head, rank, alliance, medals and figures, in a battle also how it stands there. From his own one
// the player changes what others see. CharacterInfoManger opens it.
class PanelCharacterInfo : public SkeinPanel {
public:
    Ref<ui::Loader> HeadIcon, LevelIcon, BattleScoreIcon, GangFlag;
    Ref<ui::Text> Name, UserId, ServerTime;
    Ref<ui::Text> LevelName, BattleScoreName, GangName, GangLevelName;
    Ref<ui::ProgressBar> LevelBar, BattleScoreBar;
    Ref<ui::List> MedalList;
    Ref<ui::Button> MedalButton, Achievement;
    Ref<ui::Text> WinCount, KillCount, Score, PrivateBattleChampionCnt, LearnedPolicyNum;
    Ref<ui::Text> BattleId;
    Ref<ui::List> ShowDataList1, ShowDataList2; // of the battle
    Ref<ui::Container> TitleResourceCom;

    void OnMedalViewClick(ui::Event& event);
    void OnPolicyClick(ui::Event& event);
    void OnRoleIconClick(ui::Event& event);
    void OnSeasonHistoryClick(ui::Event& event);
    void OnDesignationClick(ui::Event& event);
    void OnAchieveClick(ui::Event& event);
    void OnRankClick(ui::Event& event);
    void OnSettingClick(ui::Event& event);
    void OnOfficerClick(ui::Event& event);
    void OnChangeNameClick(ui::Event& event);
    void OnMoreDataViewClick(ui::Event& event);
    void OnRoleNameCopyClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    // The callback may be an empty std::function. Calling an empty one throws, so test it before
    // use.
    void SetData(int64_t targetId, const std::string& roleName, std::function<void()> closeCallback);

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;

private:
    void Request();
    // The reply comes by reference, so whatever is needed after the call has to be copied into the
    // members.
    void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role);

    void ShowRole();
    void ShowFigures();
    void ShowMedals();
    void ShowBattle();
    void OnIconChanged(const std::string& name, int32_t headFrame);
    void OnChangeName(const std::string& name);

    Shared<LobbyRoleInfoRep::Data> _roleData;
    // Separate from the role data and empty until assigned, so check it before reading.
    Shared<ShowbattleRoleInfoRep::Data> _battleData;
    std::function<void()> _closeCallback;
    // False until set, so a panel that has not been told otherwise treats the role as someone
    // else's.
    bool _isMyInfo = false;
    int64_t _roleId = 0;
    std::string _roleName;
};
