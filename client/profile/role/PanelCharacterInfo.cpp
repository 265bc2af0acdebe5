/*
 * Shows the profile of a role, the player's own or another's, and opens the windows that belong to
 * it. SetData notes whose profile it is and calls Request; the lobby's reply fills _roleData, and
 * in a battle a second reply fills _battleData. The two may arrive in either order, as UpdateView
 * draws nothing until _roleData is there. Changes of head and name are written straight into the
 * panel, while medals and achievements are asked for anew.
 */
#include "client/profile/role/PanelCharacterInfo.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/profile/achievements/PanelAchievementsMain.h"
#include "client/profile/heads/PanelCharacterHeadIconMain.h"
#include "client/profile/medals/PanelCharacterMedal.h"
#include "client/profile/role/PanelChangeRoleName.h"
#include "client/profile/role/PanelDataStatistics.h"
#include "client/profile/role/PanelDesignationMain.h"
#include "client/profile/role/PanelPolicyStatistics.h"
#include "client/profile/role/PanelStatisticsTextItem.h"
#include "client/session/player/LobbyScreen.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/people/PanelGangFlag.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/role.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelCharacterInfo,
      nodes(HeadIcon, LevelIcon, BattleScoreIcon, GangFlag, Name, UserId, ServerTime, LevelName, BattleScoreName,
            GangName, GangLevelName, LevelBar, BattleScoreBar, MedalList, MedalButton, Achievement, WinCount, KillCount,
            Score, PrivateBattleChampionCnt, LearnedPolicyNum, BattleId, ShowDataList1, ShowDataList2,
            TitleResourceCom),
      clicks(OnMedalViewClick, OnPolicyClick, OnRoleIconClick, OnSeasonHistoryClick, OnDesignationClick, OnAchieveClick,
             OnRankClick, OnSettingClick, OnOfficerClick, OnChangeNameClick, OnMoreDataViewClick, OnRoleNameCopyClick,
             OnCloseClick),
      controllers(State, League_IsHave, IsFromBattlefield, IsPlayerCheck, isShowHeadEditor));

void PanelCharacterInfo::OnCreate()
{
    // A rename asks for this role info too, so it can arrive without this panel having requested
    // it.
    Listen<LobbySynRoleInfoRep>(&PanelCharacterInfo::OnLobbySynRoleInfoRep);
}

void PanelCharacterInfo::Start()
{
    SetPage("isShowHeadEditor", GameUtils::IsInLobby());
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    // Whatever begins, begins by this clock: the device's may be hours away from it.
    Every(0, 1, [this] { ServerTime->Fill({ui::Moment{ServerClock::Calendar()}}); });
    SetStart();
}

// --- The question

void PanelCharacterInfo::SetData(int64_t targetId, const std::string& roleName, std::function<void()> closeCallback)
{
    _closeCallback = std::move(closeCallback);
    // Another role's old figures must not stay in sight, so they are dropped and the waiting page
    // shown. For the same role they stay until the new reply replaces them. The comparison has to
    // come before _roleId is overwritten.
    if (_roleId != targetId) {
        _roleData = {};
        _battleData = {};
        SetPage("State", "waiting");
    }
    _roleId = targetId;
    _roleName = roleName;
    _isMyInfo = targetId == Session::RoleId();
    Request();
}

// In a battle its server knows how the role does there.
void PanelCharacterInfo::Request()
{
    // Also used to refresh an open profile, after medals or achievements for instance.
    AskToShow<LobbyRoleInfoReq, LobbyRoleInfoRep>(
        this, {.targetRoleId = _roleId, ._targetRoleName = _roleName},
        [this](const LobbyRoleInfoRep::Data& reply) {
            _roleData = Share(reply);
            SkeinPanel::SetData();
        },
        [this] {
            // Closes only when there is nothing to show: a refresh that fails leaves the earlier
            // data on screen.
            if (!_roleData) Close();
        });
    if (!GameUtils::IsInBattle()) return;
    // Asked quietly and without a way to handle failure: the profile does without the battle's
    // part if no reply comes.
    AskQuietly<ShowBattleRoleInfoReq, ShowbattleRoleInfoRep>(this, {.targetId = _roleId, .roleId = Session::RoleId()},
                                                             [this](const ShowbattleRoleInfoRep::Data& reply) {
                                                                 _battleData = Share(reply);
                                                                 // If this reply is the first of the two, UpdateView
                                                                 // returns early and the battle's data is drawn when
                                                                 // the lobby's comes.
                                                                 TryUpdateView();
                                                             });
}

void PanelCharacterInfo::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role)
{
    // The message is about the player himself, so it must not touch another role's profile. Before
    // the first full reply there is nothing to put it into.
    if (role.retCode != 0 || !_isMyInfo || !_roleData) return;
    // Only the honour part is replaced; the rest stays as the last full reply gave it.
    _roleData->honorInfo = role.honorInfoBean;
    TryUpdateView();
}

// --- The view

void PanelCharacterInfo::UpdateView()
{
    if (!_roleData) return;
    SetPage("State", "shown");
    SetPage("League_IsHave", !_roleData->_gangName.empty());
    SetPage("IsPlayerCheck", !_isMyInfo);
    // Without session data the red mark stays off.
    Achievement->GetController("red")->SetSelectedIndex(Session::RoleData && Session::RoleData->canReceiveAchievement);
    // The id comes from the player's own session and so can't be given for another role.
    if (_isMyInfo) UserId->Fill({Session::EnterBattleData->userId});
    ShowRole();
    ShowFigures();
    ShowMedals();
    ShowBattle();
}

void PanelCharacterInfo::ShowRole()
{
    SkeinTools::LoadCharacterIcon(HeadIcon, _roleData->_headId, _roleData->headFrame);
    Name->SetText(_roleData->roleName());

    const auto* level = Config<TLobbyRoleLevel>().Get(_roleData->level);
    // A level that the table doesn't know clears icon and name, so nothing of a role shown earlier
    // remains.
    ShowIcon(LevelIcon, level ? level->icon() : "");
    LevelName->SetText(level ? level->name() : "");
    // needExp is what is still missing, not the goal: with 300 gained and 200 to go the bar stands
    // at 300 of 500.
    LevelBar->SetMax(_roleData->curExp + _roleData->needExp);
    LevelBar->SetValue(_roleData->curExp);

    const HonorInfoBean& honor = _roleData->honorInfo;
    ShowIcon(BattleScoreIcon, honor.scoreIcon());
    BattleScoreName->SetText(honor.name());
    // Here nextScore is itself the goal, so nothing is added: 300 towards 500 is 300 of 500.
    BattleScoreBar->SetMax(honor.nextScore);
    BattleScoreBar->SetValue(honor.curScore);

    const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(GangFlag);
    flag->SetData(honor.gangFlagBean, _isMyInfo);
    GangName->SetText(_roleData->gangName());
    // One call draws the stars into the flag's own list and returns the level's name, so the flag
    // has to be created before it.
    GangLevelName->SetText(PanelGangFlag::UpdateScoreLevelView(flag->StartList, honor.gangFlagBean.scoreLevel));
}

// One decimal.
static std::string Ratio(int32_t part, int32_t of, float times = 1)
{
    // The casts keep the fraction that whole numbers would lose: 3 of 7 times 100 gives "42.9".
    // The callers see to it that the divisor isn't 0.
    return fmt::format("{:.1f}", static_cast<float>(part) / static_cast<float>(of) * times);
}

void PanelCharacterInfo::ShowFigures()
{
    const DataInfoBean& data = _roleData->dataStatistics;
    const int32_t battles = data.joinBattleCount;
    // With no battles counted there is nothing to divide by: wins without battles read "100%",
    // none read "0%".
    WinCount->SetText(battles != 0 ? Ratio(data.winCount, battles, 100) + "%" : data.winCount > 0 ? "100%" : "0%");
    // Kills for each death: 7 and 2 give "3.5". Without a death the kills stand alone, so 5 and 0
    // read "5".
    KillCount->SetText(data.deadCount != 0 ? Ratio(data.killCount, data.deadCount) : std::to_string(data.killCount));
    // The average for one battle: a score of 100 in 8 battles reads "12.5".
    Score->SetText(battles > 0 ? Ratio(data.score, battles) : "0");
    PrivateBattleChampionCnt->SetText(std::to_string(data.privateBattleChampionCnt));
    LearnedPolicyNum->SetText(std::to_string(_roleData->policyInfo.learnedPolicyNum));
}

void PanelCharacterInfo::ShowMedals()
{
    constexpr size_t Places = 4;
    // These are the page numbers of "isEmpty", so their order matters.
    enum Slot { Worn, Free, None };
    // Counts the kinds he owns, not the pieces: medals with num 3, 0 and 1 make 2.
    MedalButton->SetText(
        ui::Format(Localization::Get("ROLE_INFO_TAB_MEDAL"),
                   {std::ranges::count_if(_roleData->medalList, [](const auto& medal) { return medal->num > 0; })}));

    std::vector<int32_t> worn;
    // The place isn't kept: medals fill the slots from the front, in the order of the list.
    for (const auto& [place, medal] : _roleData->activeMedalList)
        worn.push_back(medal);
    // Makes it exactly four: missing ones become 0, which means no medal, and anything beyond the
    // fourth is cut off. Two medals 11 and 15 give 11, 15, 0, 0.
    worn.resize(Places);
    // The old slots go first; without this each redraw would add four more.
    MedalList->ReturnItems();
    for (const int32_t id : worn) {
        const Ref<ui::Container> slot = MedalList->AddItem();
        const auto* medal = Config<TLobbyAchievementMetal>().Get(id);
        // An empty slot looks different for the owner, who can fill it, than for a visitor.
        slot->GetController("isEmpty")->SetSelectedIndex(id > 0 ? Worn : _isMyInfo ? Free : None);
        ShowIcon(slot, medal ? medal->icon() : "");
    }
}

void PanelCharacterInfo::ShowBattle()
{
    const RoleInfoBean data = _battleData ? _battleData->dataStatistics : RoleInfoBean();
    // Either figure above 0 is enough to count as being in the battle; otherwise the labels below
    // are left alone.
    const bool isInBattle = data.battleLevel > 0 || data.battleRank > 0;
    SetPage("IsFromBattlefield", isInBattle);
    if (!isInBattle) return;
    BattleId->SetText(std::to_string(Session::EnterBattleData->id));
    // A maximum of -1 means that there is none to reach: 40 then reads "40/--".
    const std::string most = data.battleMaxExp == -1 ? "--" : std::to_string(data.battleMaxExp);
    PanelStatisticsTextItem::Fill(
        ShowDataList1, {{"PanelCharacterInfoSub0_zhanchangdengji", std::to_string(data.battleLevel)},
                        {"PanelCharacterInfoSub0_zhanchangjingyan", fmt::format("{}/{}", data.battleExp, most)},
                        {"PanelCharacterInfoSub0_zhansunbi", fmt::format("{}/{}", data.killCount, data.deadCount)}});
    PanelStatisticsTextItem::Fill(ShowDataList2,
                                  {{"PanelCharacterInfoSub0_zhanchangpaiming", std::to_string(data.battleRank)},
                                   {"PanelCharacterInfoSub0_zhanchangjifen", std::to_string(data.score)}});
}

// --- What the player changes

static void UpdateLobby()
{
    // There may be no lobby screen, and then nothing needs updating.
    if (const auto lobby = LobbyScreen::Current()) lobby->UpdateRoleInfo();
}

void PanelCharacterInfo::OnRoleIconClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelCharacterHeadIconMain>()->SetData(
        _roleData->_headId, _roleData->achievementPoint,
        [self = Ref(this)](const std::string& name, int32_t headFrame) {
            // The popup may outlive this panel, so the callback checks that it is still there. The
            // other callbacks below do the same.
            if (self) self->OnIconChanged(name, headFrame);
        });
}

void PanelCharacterInfo::OnIconChanged(const std::string& name, int32_t headFrame)
{
    // Both copies have to change: the session's for the rest of the client, and the panel's
    // because a later UpdateView would otherwise bring back the old head.
    Session::RoleData->_headId = _roleData->_headId = name;
    Session::RoleData->headFrame = _roleData->headFrame = headFrame;
    // The icon alone is redrawn, as nothing else in the view depends on it.
    SkeinTools::LoadCharacterIcon(HeadIcon, name, headFrame);
    UpdateLobby();
}

void PanelCharacterInfo::OnChangeNameClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelChangeRoleName>()->SetData([self = Ref(this)](const std::string& name) {
        if (self) self->OnChangeName(name);
    });
}

void PanelCharacterInfo::OnChangeName(const std::string& name)
{
    // The session already has the name by now; this keeps the panel's copy in step, so that a
    // redraw or a copy to the clipboard uses it.
    _roleData->_roleName = name;
    Name->SetText(name);
}

void PanelCharacterInfo::OnMedalViewClick(ui::Event&)
{
    // Another role's medals can be looked at here but not opened for change.
    if (!_isMyInfo) return;
    UIManager::Instance()->AddPopupPanel<PanelCharacterMedal>()->SetData(
        _roleData->medalList, _roleData->activeMedalList, [self = Ref(this)] {
            // What is worn is read again from the server instead of being patched here.
            if (self) self->Request();
        });
}

void PanelCharacterInfo::OnAchieveClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelAchievementsMain>()->SetData(PanelAchievementsMain::e_personalTab,
                                                                           [self = Ref(this)] {
                                                                               // The whole profile is asked for again, with the
                                                                               // present one staying in sight meanwhile.
                                                                               if (self) self->Request();
                                                                           });
}

// --- More about the role

void PanelCharacterInfo::OnPolicyClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelPolicyStatistics>()->SetData(_roleData->policyInfo);
}

void PanelCharacterInfo::OnMoreDataViewClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelDataStatistics>()->SetData(_roleData->dataStatistics);
}

void PanelCharacterInfo::OnDesignationClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelDesignationMain>()->SetData(_roleData->medalList);
}

void PanelCharacterInfo::OnSeasonHistoryClick(ui::Event&)
{
    // Takes the shown role's id, so from another's profile it opens that role's history.
    UIManager::Instance()->OpenPanel("PanelSeasonHistory", _roleId);
}

void PanelCharacterInfo::OnRankClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelRankingMain");
}

void PanelCharacterInfo::OnSettingClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelSettingMain");
}

void PanelCharacterInfo::OnOfficerClick(ui::Event&)
{
    constexpr int32_t Owned = 1;
    UIManager::Instance()->OpenPanel("PanelOfficerMain", Owned, _roleId);
}

void PanelCharacterInfo::OnRoleNameCopyClick(ui::Event&)
{
    Utility::CopyToClipborad(_roleData->roleName());
    Tell("COPY_SUCCESS");
}

void PanelCharacterInfo::OnCloseClick(ui::Event&)
{
    // The lobby shows only the player himself, so closing another's profile changes nothing there.
    if (_isMyInfo) UpdateLobby();
    // Another profile may come back before this one goes.
    if (const auto closed = std::exchange(_closeCallback, {})) closed();
    Close();
}
