/*
 * Keeps the role's current battles, as the lobby last reported them, and spreads them over four
 * battle buttons. A request goes out on enabling, the reply lands in _data, and UpdateView sorts
 * its battles into the _shown entries that the button items draw from. Season data for league and
 * ladder goes into the same entries. A click passes through HandleReturnBattleClick, which deals
 * with the battle on that button or returns false so that battle selection opens. The first reply
 * also starts KickSelf, which may still be waiting when later replies replace _data.
 */
#include "client/lobby/strip/PanelGameLobbyBattleState.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/ServerDate.h"
#include "client/core/time/UtilityTools.h"
#include "client/lobby/strip/PanelBattleMessageBox.h"
#include "client/lobby/strip/PanelGameLobbyEventBattleItem.h"
#include "client/lobby/strip/PanelGameLobbyGangBattleStateItem.h"
#include "client/lobby/strip/PanelGameLobbyTiantiBattleItem.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "config/tables/ranking.h"
#include "engine/Log.h"

#include <fmt/format.h>

using BtnType = PanelGameLobbyBattleState::BtnType;

namespace {

// In the order of BattleTab.
constexpr BtnType AllButtons[] = {BtnType::RoleBattle, BtnType::ActiviteBattle, BtnType::TiantiBattle,
                                  BtnType::GangBattle};

// Tabs count from 1 in the order of the array: GangBattle, at index 3, gives tab 4.
BattleTab TabOf(BtnType button)
{
    return static_cast<BattleTab>(std::ranges::find(AllButtons, button) - AllButtons + 1);
}

// None for battles that have a place of their own on the screen.
BtnType ButtonOf(int32_t battlefield)
{
    // A tab without a button here falls back to RoleBattle. Assembly gives None, which must not be
    // used as an index.
    const BattleTab tab = BattleKinds::TabOf(battlefield);
    if (tab == BattleTab::Assembly) return BtnType::None;
    const auto button = std::ranges::find(AllButtons, tab, TabOf);
    return button == std::end(AllButtons) ? BtnType::RoleBattle : *button;
}

// Tables name buttons, too, by numbers of their own.
bool Exists(BtnType button)
{
    return std::ranges::count(AllButtons, button) > 0;
}

const Battlefield* FindBattlefield(int32_t id)
{
    return Config<TBattlefield>().Get(id);
}

}

void PanelGameLobbyBattleState::OnCreate()
{
    // The entries are made once and then changed in place, so an item that was handed one keeps
    // looking at current data.
    for (ButtonData& each : _shown)
        each = Share(PanelGameLobbyBattleStateData{});
    Listen<RoleDoingBattlecopyListRep>(&PanelGameLobbyBattleState::OnRoleDoingBattlecopyListRep);
    Listen<KickBattleFromLobbyRes>(&PanelGameLobbyBattleState::OnKickBattleFromLobbyRes);
}

void PanelGameLobbyBattleState::OnEnable()
{
    RequestDoingBattleCopy();
}

void PanelGameLobbyBattleState::SetData(Buttons given)
{
    _buttons = given;
    SkeinPanel::SetData();
}

void PanelGameLobbyBattleState::RequestDoingBattleCopy()
{
    AskQuietly<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>(this);
}

void PanelGameLobbyBattleState::SetHasReward(bool hasReward)
{
    // The new answer takes a while, so the flag is also written into the old one below and the
    // buttons are drawn from it at once.
    RequestDoingBattleCopy();
    GameLobbyManager::Instance()->RequestSynRoleInfo();
    if (!_data) return;
    _data->hasReward = hasReward;
    UpdateSeasonData();
    UpdateTiantiData();
    UpdateCardMenuData();
}

PanelGameLobbyBattleState::ButtonData PanelGameLobbyBattleState::GetData(BtnType button) const
{
    // Buttons count from 1, so the index is one less. A button outside AllButtons may miss the
    // array, which is why GetBattleState asks Exists first.
    return _shown[static_cast<size_t>(button) - 1];
}

Shared<LobbyBattlecopyBean> PanelGameLobbyBattleState::GetBattleState(BtnType button) const
{
    return Exists(button) ? GetData(button)->battle : nullptr;
}

void PanelGameLobbyBattleState::OnRoleDoingBattlecopyListRep(const Shared<RoleDoingBattlecopyListRep::Data>& reply)
{
    // KickSelf reads _data, so the reply is stored before it starts. The flag is not cleared
    // again, so later replies don't start a second one.
    _data = reply;
    if (!_isKickSelf) StartRoutine(KickSelf());
    _isKickSelf = true;
    TryUpdateView();
}

void PanelGameLobbyBattleState::UpdateView()
{
    if (!_data) return;
    // Of several battles of one kind the last one counts.
    std::array<Shared<LobbyBattlecopyBean>, 4> shown;
    for (const Shared<LobbyBattlecopyBean>& battle : _data->battlecopyList) {
        const BtnType button = ButtonOf(battle->battleId);
        if (button == BtnType::None) continue;
        if (FindBattlefield(battle->battleId)) shown[static_cast<size_t>(button) - 1] = battle;
        if (battle->state == LobbyBattlecopyBean::Ended) GameLobbyManager::Instance()->RequestSynRoleInfo();
    }
    UpdateSeasonData();
    UpdateTiantiData();
    for (BtnType button : AllButtons)
        SetBattleState(button, shown[static_cast<size_t>(button) - 1]);
    UpdateCardMenuData();
    GameLobbyManager::Instance()->OnRefreashRoom.Raise();
}

void PanelGameLobbyBattleState::SetBattleState(BtnType button, Shared<LobbyBattlecopyBean> battle)
{
    PanelGameLobbyBattleStateData& shown = *GetData(button);
    // Nobody waits for a battle that has begun.
    if (battle && shown.State() == LobbyBattlecopyBean::Queued && battle->state != LobbyBattlecopyBean::Queued)
        UIManager::Instance()->RemovePopupPanel<PanelBattleMessageBox>();
    // The old and the new state had to be compared before this line, since it overwrites the old
    // battle.
    shown.battle = battle;
    const Battlefield* battlefield = battle ? FindBattlefield(battle->battleId) : nullptr;
    shown.battleName = battlefield ? battlefield->name() : "";
    // Cleared before the early return, so a freed button keeps no times of its last battle.
    shown.queuedSince = shown.expected = shown.danStartFightTime = 0;
    if (!battle) return;
    const int64_t now = ServerClock::Now();
    // The reply gives durations in seconds, the clock runs in milliseconds: 90 in the queue puts
    // queuedSince 90,000 before now. As fixed moments they stay right while time passes.
    shown.queuedSince = now - battle->inQueueTime * 1000;
    if (battle->averageQueueTime > 0) shown.expected = now + battle->averageQueueTime * 1000;
    // Stays 0 for other kinds; while queued, the button then shows the time already waited instead
    // of a countdown to the fight.
    if (BattleKinds::isScoreBatttle(battle->battleId)) shown.danStartFightTime = battle->startFightTime;
}

bool PanelGameLobbyBattleState::HasSeasonData() const
{
    // Compares with the server time inside the same reply, not with a running clock. If
    // registration ends at 100 and the next round starts at 300, a serverCurTime of 300 gives true
    // and 301 gives false.
    return _data && std::max(_data->endRegisterTime, _data->startNextRoundTime) >= _data->serverCurTime;
}

void PanelGameLobbyBattleState::UpdateSeasonData()
{
    PanelGameLobbyBattleStateData& league = *GetData(BtnType::GangBattle);
    league.startFightTime = _data->startFightTime;
    league.startNextRoundTime = _data->startNextRoundTime;
    league.curRound = _data->curRound;
    league.hasReward = _data->hasReward;
    league.seasonState = _data->state;
}

// The ladder's season is the first that is not over.
void PanelGameLobbyBattleState::UpdateTiantiData()
{
    constexpr int32_t Ladder = 4;
    PanelGameLobbyBattleStateData& ladder = *GetData(BtnType::TiantiBattle);
    const int64_t now = ServerClock::Calendar();
    ladder.seasonState = 0;
    for (const RankActivity& season : Config<TRankActivity>()._data) {
        const auto open = UtilityTools::ReadDate(season.openTime()),
                   end = UtilityTools::ReadDate(season.endCountTime());
        if (season.rankId != Ladder || !open) continue;
        // Set before the test for the end, so once all seasons are over, the name of the last
        // ladder row with a readable opening date remains.
        ladder.tiantiName = season.describe();
        if (!end || *end <= now) continue;
        // With now at 50, a season from 60 to 90 gives 1 and one from 40 to 90 gives -1. The first
        // match in table order wins.
        ladder.seasonState = *open > now ? 1 : -1;
        // The table's date is calendar time, while the button compares with ServerClock::Now,
        // hence the conversion.
        ladder.startFightTime = ServerDate::ToServerTime(*open);
        return;
    }
}

template <class Item>
static void ShowOn(Ref<ui::Button> button, const PanelGameLobbyBattleState::ButtonData& data)
{
    if (Ref<Item> item = SkeinManager::AddComponentScript<Item>(button)) item->SetData(data);
}

void PanelGameLobbyBattleState::UpdateCardMenuData()
{
    if (!_buttons.BattleField) return;
    ShowOn<PanelGameLobbyRoleBattleItem>(_buttons.BattleField, GetData(BtnType::RoleBattle));
    ShowOn<PanelGameLobbyEventBattleItem>(_buttons.Events, GetData(BtnType::ActiviteBattle));
    ShowOn<PanelGameLobbyTiantiBattleItem>(_buttons.MatchMaking, GetData(BtnType::TiantiBattle));
    ShowOn<PanelGameLobbyGangBattleStateItem>(_buttons.Tournament, GetData(BtnType::GangBattle));
}

bool PanelGameLobbyBattleState::CheckLockState() const
{
    return std::ranges::any_of(AllButtons,
                               [&](BtnType each) { return each != BtnType::GangBattle && GetData(each)->State() > 0; });
}

bool PanelGameLobbyBattleState::IsBattleLock(BtnType button) const
{
    // With RoleBattle queued and the rest free, ActiviteBattle and TiantiBattle are locked.
    // RoleBattle stays usable as the way back, and GangBattle neither locks nor is locked.
    return Exists(button) && button != BtnType::GangBattle && GetData(button)->State() <= 0 && CheckLockState();
}

void PanelGameLobbyBattleState::OnBattleBtnClick(BtnType button)
{
    if (HandleReturnBattleClick(button, GetBattleState(button))) return;
    GameLobbyManager::Instance()->EnterSelectBattle(button == BtnType::GangBattle ? Battlefield::Alliances
                                                                                  : Battlefield::Personal,
                                                    static_cast<int32_t>(TabOf(button)));
}

// Not all battles are on a button, but only those that have begun send news.
bool PanelGameLobbyBattleState::ReturnBattleByInstanceId(int32_t id)
{
    if (!_data) return false;
    // Leaving out InRoom and Queued also matters for ButtonOf below: it may give None, and
    // EnterRoom, which looks up data by button, is reached in just those two states.
    const auto battle = std::ranges::find_if(_data->battlecopyList, [id](const Shared<LobbyBattlecopyBean>& each) {
        return each->id == id && each->state != LobbyBattlecopyBean::InRoom &&
               each->state != LobbyBattlecopyBean::Queued;
    });
    return battle != _data->battlecopyList.end() && HandleReturnBattleClick(ButtonOf((*battle)->battleId), *battle);
}

// False when the button is free and the player may choose a battle.
bool PanelGameLobbyBattleState::HandleReturnBattleClick(BtnType button, const Shared<LobbyBattlecopyBean>& battle)
{
    if (!battle || battle->battleId == 0) return button == BtnType::GangBattle && OpenLeague();
    const Battlefield* battlefield = FindBattlefield(battle->battleId);
    // Entering an open battle and taking a reward work without the row. The other states need its
    // name or member type.
    if (!battlefield) Log::Error("在battlefield表中找不到id为{}的值", battle->battleId);
    if (battle->state == LobbyBattlecopyBean::Open) {
        BattleEntry::Instance()->EnterBattleScene(*battle);
        Monitor::SetEnterBattleScene(battle->id);
    } else if (battle->state == LobbyBattlecopyBean::Ended)
        GameLobbyManager::Instance()->ReceiveBattleReward(*battle, [self = Ref(this)] {
            if (self) self->RequestDoingBattleCopy();
        });
    else if (battlefield && battle->state == LobbyBattlecopyBean::Playing)
        AskToReturn(battle, *battlefield);
    else if (battlefield &&
             (battle->state == LobbyBattlecopyBean::InRoom || battle->state == LobbyBattlecopyBean::Queued))
        EnterRoom(battle, *battlefield, button);
    return true;
}

// What stands before the league's battles: an alliance, and the reward of the last season.
bool PanelGameLobbyBattleState::OpenLeague()
{
    const bool isMember = Session::EnterBattleData->gangId >= 1;
    // False lets the click go on to battle selection; a member with a reward, or a role without an
    // alliance, gets a panel instead.
    if (isMember && !GetData(BtnType::GangBattle)->hasReward) return false;
    UIManager::Instance()->OpenPanel(isMember ? "PanelGangMatchOverMain" : "PanelJoinGangDialog");
    return true;
}

void PanelGameLobbyBattleState::AskToReturn(const Shared<LobbyBattlecopyBean>& battle, const Battlefield& battlefield)
{
    // The lambda shares ownership of the battle, so a reply that arrives while the question is
    // open does not take it away.
    Confirm(this, "GAME_LOBBY_RETURN_BATTLE", ui::Format(Localization::Get("GAME_LOBBY_MESSAGE"), {battlefield.name()}),
            [battle] { BattleEntry::Instance()->EnterBattleScene(*battle); }, {.yes = "GAME_LOBBY_RETURN_BATTLE"});
}

void PanelGameLobbyBattleState::EnterRoom(const Shared<LobbyBattlecopyBean>& battle, const Battlefield& battlefield,
                                          BtnType button)
{
    // A battle with a room opens the room panel even while it is queued; the box below serves
    // those without one.
    if (battle->roomId >= 1)
        return UIManager::Instance()->OpenPanel("PanelLobbyRoom", battlefield.memberType, battlefield.id,
                                                battle->roomId);
    using BoxType = PanelBattleMessageBox::BoxType;
    const BoxType type =
        battlefield.memberType == Battlefield::Personal ? BoxType::CancelQueue : BoxType::CancelPrepare;
    UIManager::Instance()->AddPopupPanel<PanelBattleMessageBox>()->SetData(GetData(button), type,
                                                                           [self = Ref(this), button] {
                                                                               if (!self) return;
                                                                               self->SetBattleState(button, nullptr);
                                                                               self->UpdateCardMenuData();
                                                                           });
}

// A battle server may still hold the role from before: it lets go of it, in the first two battles of the list.
Routine PanelGameLobbyBattleState::KickSelf()
{
    const Ref<SocketWorker> sockets = SocketWorker::Instance();
    // A copy, because a new reply can replace _data while the routine waits.
    const auto battles = _data->battlecopyList;
    // Skipped battles count too: if the first of three has no address, just the second is
    // contacted.
    for (size_t i = 0; i < battles.size() && i < 2; i++) {
        const LobbyBattlecopyBean& battle = *battles[i];
        if (battle.ip().empty() || battle.port().empty()) continue;
        sockets->ConnectKick(fmt::format("{}:{}", battle.ip(), battle.port()));
        co_await Until([sockets] { return sockets->KickConnected(); });
        // Set before sending, so the answer that clears it cannot come too early and leave the
        // wait below hanging.
        _waitsForKick = true;
        sockets->SendKick<KickBattleFromLobbyReq>({.roleId = Session::RoleId(), .sceneId = battle.id});
        co_await Until([this] { return !_waitsForKick; });
        sockets->DisconnectKick();
    }
}
