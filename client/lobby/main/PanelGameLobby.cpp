/*
 * Builds the lobby's main screen and keeps it current. OnCreate subscribes to messages and events
 * and creates the battle strip; Start then attaches scripts to the child components and draws
 * everything once. Role data lives in Session::RoleData: handlers change or await it and then
 * redraw from it. Battle calls are passed on to the strip or the battle list, while most other
 * clicks open a window or switch the page of the "state" controller.
 */
#include "client/lobby/main/PanelGameLobby.h"

#include "client/chat/PanelChatLines.h"
#include "client/chat/friends/PanelFriendsMain.h"
#include "client/chat/messages/PanelMessagesMain.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/events/PanelEvents.h"
#include "client/events/entries/PanelActivityEntries.h"
#include "client/lobby/battles/PanelBattleList.h"
#include "client/lobby/main/PanelAssemblyEntry.h"
#include "client/officers/PanelOfficerMain.h"
#include "client/profile/CharacterInfoManger.h"
#include "client/profile/medals/PanelCharacterMedal.h"
#include "client/profile/seasons/RankingNews.h"
#include "client/session/notices/MarqueeManager.h"
#include "client/session/player/Membership.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/player/Reminders.h"
#include "client/session/player/RoleProgress.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/shop/PanelShopMain.h"
#include "client/technology/policies/GameLobbyPolicyManager.h"
#include "client/technology/policies/PanelPolicyMain.h"
#include "client/technology/trees/PanelTechTreeMain.h"
#include "client/technology/units/PanelTechnology.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/CutOut.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/role.h"
#include "config/tables/settings.h"

#include <fmt/format.h>

PANEL(PanelGameLobby,
      nodes(Effect, Chat, ChatLines, Head, Avatar, RoleName, LbRank, PingText, LbLevel, ExpBar, MedalList, GMailBtn,
            GMoreFuncBtn, TechBtn, GOfficerBtn, PolicyBtn, JoinGang, BattleField, Events, MatchMaking, Tournament,
            BattleList, TitleResourceCom, MarqueeCom, ActivityEntries, GAssemblyEntry, FriendCom),
      clicks(OnBgClick, OnBattleBtnClick, OnChatClick, OnMailClick, OnFriendsClick, OnSettingClick, OnGangClick,
             OnTechClick, OnTechTreeClick, OnPolicyClick, OnBagClick, OnShopClick, OnEventsClick, OnAccountClick,
             OnMedalClick, OnOfficerClick),
      controllers(Battlefield_IsShow, ping, state));

void PanelGameLobby::OnCreate()
{
    Listen<LobbySynRoleInfoRep>(&PanelGameLobby::OnLobbySynRoleInfoRep);
    Listen<LobbyRoleInfoRep>(&PanelGameLobby::OnLobbyRoleInfoRep);
    const Ref<GameLobbyManager> session = GameLobbyManager::Instance();
    session->OnEnterSelectBattle.Add(this, &PanelGameLobby::OnEnterSelectBattle);
    session->OnLeaveSelectBattle.Add(this, &PanelGameLobby::OnLeaveSelectBattle);
    // The changed map is ignored: any change refreshes all the red points.
    Reminders::OnRemindMapChange.Add(this, [this](const auto&) { UpdateRedPoints(); });
    RoleProgress::OnLobbyLogionReqEvent.Add(this, &PanelGameLobby::UpdateRedPoints);
    RoleProgress::OnTechTreeFreeTimeChanged.Add(this, &PanelGameLobby::UpdateRedPoints);
    Membership::Changed().Add(this, &PanelGameLobby::UpdateRoleInfo);
    SocketWorker::Instance()->onShowPingTitle.Add(this, &PanelGameLobby::ShowPingText);
    // Created here and not in Start, because Start hands it to the battle list and the overrides
    // in the header call it unchecked.
    _strip = Owner().Add<PanelGameLobbyBattleState>();
}

void PanelGameLobby::Start()
{
    KeepClearOfCutOut(Panel);
    // Without a row or a value, the picture set in the layout stays.
    if (const ClientConfig* picture = Config<TClientConfig>().Get("eLobbySpineBG"))
        if (!picture->value().empty()) Effect->SetUrl(picture->value());
    _battles = SkeinManager::AddComponentScript<PanelBattleList>(BattleList);
    // The list gets the strip itself; the strip receives its four buttons on the next line.
    _battles->SetData(_strip);
    _strip->SetData({MatchMaking, BattleField, Events, Tournament});
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SkeinManager::AddComponentScript<PanelActivityEntries>(ActivityEntries);
    SkeinManager::AddComponentScript<PanelAssemblyEntry>(GAssemblyEntry);
    SkeinManager::AddComponentScript<PanelFriendsMain>(FriendCom);
    MarqueeManager::Instance()->StartShowPanelMarquee(SkeinManager::AddComponentScript<PanelCommonMarquee>(MarqueeCom));
    SkeinManager::AddComponentScript<PanelChatLines>(ChatLines);
    ChatManager::Channels().onHasNewChanged.Add(this, &PanelGameLobby::OnHasNewChanged);
    // The event reports only changes, so the first state is drawn by hand. The arguments are not
    // used.
    OnHasNewChanged(0, false);
    // UpdateRoleInfo returns at once until IsStart() holds, so this has to precede it or the first
    // drawing would be skipped.
    SetStart();
    UpdateRoleInfo();
    // Shows the last known ping until onShowPingTitle brings a new one.
    ShowPingText(SocketWorker::Instance()->Ping());
    Owner().Add<RankingNews>();
}

void PanelGameLobby::OnDestroy()
{
    for (const char* package : {"主界面", "动画", "活动"})
        SkeinManager::RemovePackage(package);
}

// --- The role

void PanelGameLobby::UpdateRoleInfo()
{
    const Shared<LobbyLoginRep::Data>& role = Session::RoleData;
    // Membership and other events are subscribed in OnCreate and can call this before Start has
    // run or without role data.
    if (!role || !IsStart()) return;
    SkeinTools::LoadCharacterIcon(Head, role->_headId, role->headFrame);
    RoleName->SetText(role->roleName());
    LbRank->SetText(std::to_string(role->level));
    SkeinTools::SetRoleLevelData(LbLevel, role->level);
    ExpBar->SetMax(role->maxXp);
    ExpBar->SetValue(role->curXp);
    // Membership is read from EnterBattleData, the badge from RoleData. A role without a gang gets
    // the icon for an empty name.
    const bool isMember = Session::EnterBattleData->gangId >= 1;
    JoinGang->SetIcon(GameUtils::BadgeIcon(isMember ? role->honorInfo.gangFlagBean._gangIcon : ""));
    UpdateMedalView();
    UpdateRedPoints();
}

// Draws exactly four places. Medals 12 and 15 at places 1 and 2 become {12, 15, 0, 0}, so the last
// two items show as empty. An entry whose place is not positive counts as 0, and a fifth entry is
// cut off by the resize.
void PanelGameLobby::UpdateMedalView()
{
    constexpr int Places = 4;
    std::vector<int32_t> medals;
    for (const auto& [place, medal] : Session::RoleData->activeMedals)
        medals.push_back(place > 0 ? medal : 0);
    medals.resize(Places);
    // Returns the old items first; otherwise every refresh would add four more.
    MedalList->ReturnItems();
    for (int32_t id : medals) {
        const Ref<ui::Container> item = MedalList->AddItem();
        const LobbyAchievementMetal* medal = Config<TLobbyAchievementMetal>().Get(id);
        item->GetController("isEmpty")->SetSelectedIndex(id == 0);
        // The page depends on the id, the icon on the config row: an id without a row is not
        // marked empty but still gets "star".
        item->SetIcon(medal ? SkeinManager::GetLocalUrl(SkeinManager::Icons, medal->icon()) : "star");
    }
}

// Other windows ask for other roles.
void PanelGameLobby::OnLobbyRoleInfoRep(const LobbyRoleInfoRep::Data& role)
{
    // Compares the raw names, so only a reply about the own role changes the session data.
    if (role._roleName != Session::RoleData->_roleName) return;
    // Only the medals are taken from this reply, so redrawing the medals is enough.
    Session::RoleData->activeMedals = role.activeMedalList;
    UpdateMedalView();
}

void PanelGameLobby::OnReturnLobbyClick()
{
    // Draws nothing itself: the answer arrives in OnLobbySynRoleInfoRep, which redraws.
    GameLobbyManager::Instance()->RequestSynRoleInfo();
}

// SessionPlayer has taken it over already.
void PanelGameLobby::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role)
{
    // A failed sync leaves the screen as it was.
    if (role.retCode == 0) UpdateRoleInfo();
}

// --- Red points, ping

RedPoints PanelGameLobby::GetRedPoints() const
{
    // These buttons are updated together by RedPoints. PolicyBtn is not among them and gets its
    // point directly in UpdateRedPoints.
    return {GMailBtn, TechBtn, GOfficerBtn, JoinGang, GMoreFuncBtn};
}

void PanelGameLobby::UpdateRedPoints()
{
    GetRedPoints().Update();
    PolicyBtn->GetController("red")->SetSelectedIndex(GameLobbyPolicyManager::HasNewPolicy());
}

void PanelGameLobby::ShowPingText(int32_t ping)
{
    constexpr int32_t Slow = 500;
    PingText->SetText(fmt::format("{}ms", ping));
    // Page 1 marks a slow connection: 500 ms is still page 0, 501 ms is page 1.
    Panel->GetController("ping")->SetSelectedIndex(ping > Slow);
}

// --- Battles

void PanelGameLobby::OnBattleBtnClick(ui::Event& event)
{
    // Also hides the friends page if it was open.
    SetPage("state", "plain");
    // The four battle buttons share this handler, and the sender tells which kind to pass to the
    // strip. A new battle button needs an entry here as well as in the nodes, the clicks and the
    // strip's SetData.
    const std::pair<Ref<ui::Button>, BattleButton> buttons[] = {{BattleField, BattleButton::RoleBattle},
                                                                {Events, BattleButton::ActiviteBattle},
                                                                {MatchMaking, BattleButton::TiantiBattle},
                                                                {Tournament, BattleButton::GangBattle}};
    for (const auto& [button, kind] : buttons)
        if (event.sender == button) _strip->OnBattleBtnClick(kind);
}

void PanelGameLobby::RequestBattleList(int32_t type, int32_t roleBattleType)
{
    // _battles is set in Start, so neither this nor ShowRoom may be called earlier.
    _battles->RequestBattleList(type, roleBattleType);
}

void PanelGameLobby::ShowRoom(const LobbyJoinRoomRep::Data& room)
{
    _battles->ShowRoom(room);
}

void PanelGameLobby::OnEnterSelectBattle()
{
    // Raised by GameLobbyManager; page 1 lasts until OnLeaveSelectBattle sets page 0 again.
    Panel->GetController("Battlefield_IsShow")->SetSelectedIndex(1);
}

void PanelGameLobby::OnLeaveSelectBattle()
{
    Panel->GetController("Battlefield_IsShow")->SetSelectedIndex(0);
}

void PanelGameLobby::SetBlurFilterSize(float size)
{
    Panel->SetFilter({.blur = size});
}

void PanelGameLobby::OnChatClick(ui::Event&)
{
    SetPage("state", "plain");
    ChatManager::Instance()->OpenChat();
}

void PanelGameLobby::OnHasNewChanged(int64_t, bool)
{
    // Asks the channels afresh and ignores the event's arguments, which lets Start call it with
    // dummy values.
    Chat->GetController("red")->SetSelectedIndex(ChatManager::Channels().ChannelHasNew());
}

void PanelGameLobby::OnMailClick(ui::Event&)
{
    SetPage("state", "plain");
    PanelMessagesMain::Open();
}

void PanelGameLobby::OnFriendsClick(ui::Event&)
{
    // Toggles: a visible friends list goes back to "plain", a hidden one is brought up.
    SetPage("state", FriendCom->IsShown() ? "plain" : "friends");
}

void PanelGameLobby::OnBgClick(ui::Event&)
{
    SetPage("state", "plain");
}

void PanelGameLobby::OnSettingClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelSettingMain");
}

void PanelGameLobby::OnGangClick(ui::Event&)
{
    GameUtils::OpenGangManagePanel();
}

void PanelGameLobby::OnOfficerClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelOfficerMain>()->SetData(PanelOfficerMain::e_ownerOfficer, 0);
}

void PanelGameLobby::OnTechClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTechnology>()->SetData(e_all);
}

void PanelGameLobby::OnTechTreeClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelTechTreeMain>()->SetData(static_cast<int32_t>(ETechTreeType::Airman));
}

void PanelGameLobby::OnPolicyClick(ui::Event&)
{
    GameLobbyPolicyManager::OnClickPolicyBtn();
    UIManager::Instance()->AddPopupPanel<PanelPolicyMain>()->SetData(false);
}

void PanelGameLobby::OnShopClick(ui::Event&)
{
    UIManager::Instance()->ShowPayStore(PanelShopMain::e_diamondShop);
}

void PanelGameLobby::OnAccountClick(ui::Event&)
{
    CharacterInfoManger::RequestCharacterInfo(Session::RoleId());
}

void PanelGameLobby::OnMedalClick(ui::Event&)
{
    // The medal window runs this later, so self is checked first. It redraws at once from the
    // session data and then asks for the role again; the handler is empty because the listener
    // OnLobbyRoleInfoRep takes the medals from the reply.
    UIManager::Instance()->AddPopupPanel<PanelCharacterMedal>()->SetData(Session::RoleId(), "", [self = Ref(this)] {
        if (!self) return;
        self->UpdateRoleInfo();
        Ask<LobbyRoleInfoReq, LobbyRoleInfoRep>(self.Get(), {.targetRoleId = Session::RoleId()}, [](const auto&) {});
    });
}

void PanelGameLobby::OnEventsClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelEvents>();
}

void PanelGameLobby::OnBagClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelBagMain");
}
