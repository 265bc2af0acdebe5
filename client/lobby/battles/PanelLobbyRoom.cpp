#include "client/lobby/battles/PanelLobbyRoom.h"

#include "client/chat/PanelChatLines.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/lobby/battles/BattleFacts.h"
#include "client/lobby/battles/PanelBattleInfoMain.h"
#include "client/lobby/battles/PanelBattleMessageBox.h"
#include "client/lobby/battles/PanelLobbyRoomPlayerItem.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

PANEL(PanelLobbyRoom,
      nodes(BattleIcon, BattleName, PlayerNum, GangLimit, RoomPlayNum, GNeedPlayerText, Time, PlayerList, ChatLines,
            StartBtn, LeaveBtn),
      clicks(OnBattleInfoClick, OnChatClick, OnStartBattleClick, OnLeaveRoomClick, OnCloseClick), controllers(time));

bool PanelLobbyRoom::IsInRoom = false;

void PanelLobbyRoom::OnCreate()
{
    Listen<LobbyRoomInfoRep>(&PanelLobbyRoom::OnLobbyRoomInfoRep);
    Listen<LobbyRequestRes>(&PanelLobbyRoom::OnLobbyRequestRes);
    GameLobbyManager::Instance()->OnRefreashRoom.Add(this, &PanelLobbyRoom::HandleOnRefreshRoom);
    Every(1, 1, [this] { ShowTime(); });
}

void PanelLobbyRoom::Start()
{
    SkeinManager::AddComponentScript<PanelChatLines>(ChatLines);
    SetStart();
}

void PanelLobbyRoom::OnDestroy()
{
    IsInRoom = false;
    ChatManager::Channels().LeaveRoomChannel();
}

void PanelLobbyRoom::SetData(int32_t roomType, int32_t battleId, int64_t roomId)
{
    IsInRoom = true;
    _roomType = roomType;
    _battleId = battleId;
    _roomId = roomId;
    _battleBean = FindBattle();
    if (!_battleBean) LobbyScreen::Current()->RequestDoingBattleCopy();
    SetProtocol();
    SkeinPanel::SetData();
}

void PanelLobbyRoom::SendProtocol()
{
    SkeinPanel::SendProtocol();
    LobbyRequest<LobbyRoomInfoReq>({.roomId = _roomId});
}

void PanelLobbyRoom::OnLobbyRoomInfoRep(const Shared<LobbyRoomInfoRep::Data>& reply)
{
    if (!_data) FollowChat();
    _data = reply;
    UpdateAfterProtocol();
}

// The role may have others besides. One that runs can have left its room behind.
bool PanelLobbyRoom::IsOurs(const LobbyBattlecopyBean& battle) const
{
    return battle.roomId > 0 ? battle.roomId == _roomId
                             : battle.battleId == _battleId && battle.state == LobbyBattlecopyBean::Open;
}

Shared<LobbyBattlecopyBean> PanelLobbyRoom::FindBattle() const
{
    using enum LobbyScreen::BattleButton;
    const Ref<LobbyScreen> screen = LobbyScreen::Current();
    for (const auto button : {RoleBattle, ActiviteBattle, TiantiBattle, GangBattle})
        if (const auto battle = screen->GetBattleState(button); battle && IsOurs(*battle)) return battle;
    return nullptr;
}

void PanelLobbyRoom::HandleOnRefreshRoom()
{
    _battleBean = FindBattle();
    if (_battleBean && _battleBean->state == LobbyBattlecopyBean::Open) return EnterBattle();
    if (_data) TryUpdateView();
    LobbyRequest<LobbyRoomInfoReq>({.roomId = _roomId});
}

// --- What is shown

void PanelLobbyRoom::UpdateView()
{
    UpdateRoomInfo();
    UpdatePlayerList();
}

void PanelLobbyRoom::UpdateRoomInfo()
{
    RoomPlayNum->SetText(fmt::format("{}/{}", _data->members.size(), _data->maxMemberCnt));
    const Battlefield* battlefield = Config<TBattlefield>().Get(_data->battlePrototypeId);
    if (battlefield) ShowBattlefield(*battlefield);
    const int32_t state = _battleBean ? _battleBean->state : 0;
    const auto fewest = battlefield ? config::ReadInts(battlefield->player(), ',') : std::vector<int32_t>();
    const int32_t missing = fewest.empty() ? 0 : fewest[0] - static_cast<int32_t>(_data->members.size());
    GNeedPlayerText->SetVisible(state == LobbyBattlecopyBean::InRoom && missing > 0);
    GNeedPlayerText->Fill({missing});
    StartBtn->SetText(
        Localization::Get(state == LobbyBattlecopyBean::Queued ? "LOBBY_ROOM_CANCEL_QUEUE" : "LOBBY_ROOM_START"));
    StartBtn->SetEnabled(state == LobbyBattlecopyBean::Queued || (battlefield && _battleBean && missing <= 0));
    LeaveBtn->SetEnabled(state != LobbyBattlecopyBean::Queued);
    ShowTime();
}

// How many alliances the starting areas hold: area,count|area,count
static std::string GetGangNumLimit(const Battlefield& battlefield)
{
    int32_t sum = 0;
    for (const config::GoodsCount& area : config::ReadGoods(battlefield.areaLimitGang(), '|', ','))
        sum += area.count;
    return sum == 0 ? "∞" : std::to_string(sum);
}

void PanelLobbyRoom::ShowBattlefield(const Battlefield& battlefield)
{
    BattleName->SetText(battlefield.name());
    BattleIcon->SetUrl(BattleFacts::Picture(battlefield));
    PlayerNum->SetText(BattleFacts::Range(battlefield));
    GangLimit->SetText(GetGangNumLimit(battlefield));
}

void PanelLobbyRoom::ShowTime()
{
    if (!_battleBean || _battleBean->state != LobbyBattlecopyBean::Queued) return Time->SetText("--");
    // Ranked battles begin for all at one time.
    const int64_t fight = _battleBean->startFightTime, now = ServerClock::Now();
    const bool isRanked = BattleKinds::isScoreBatttle(_battleBean->battleId);
    Panel->GetController("time")->SetSelectedIndex(isRanked);
    Time->SetText(UtilityTools::SetTimeText(isRanked ? (fight - now) / 1000 : _battleBean->inQueueTime));
}

void PanelLobbyRoom::UpdatePlayerList()
{
    auto members = _data->members;
    std::ranges::stable_partition(members, [&](const auto& member) { return member->roleId == _data->leaderId; });
    SkeinTools::SetGListData<PanelLobbyRoomPlayerItem>(
        PlayerList, members, [&](auto& item, const auto& member, int32_t) { item.SetData(this, member); });
}

// --- Members

void PanelLobbyRoom::OnChangeLeader(int64_t role)
{
    _tempLeaderId = role;
    Ask<LobbyRoomChangeLeaderReq, LobbyRequestRes>(
        this, {.roomId = _roomId, .targetRoleId = role, .battlePrototypeId = _battleId}, [](const auto&) {});
}

void PanelLobbyRoom::OnKickMember(int64_t role)
{
    kicked = role;
    Ask<LobbyKickRoomReq, LobbyRequestRes>(
        this, {.roomId = _roomId, .targetRoleId = role, .battlePrototypeId = _battleId}, [](const auto&) {});
}

void PanelLobbyRoom::RemoveMember(int64_t role)
{
    if (!_data) return;
    std::erase_if(_data->members, [&](const auto& member) { return member->roleId == role; });
}

// --- Into the battle, and out of the room

void PanelLobbyRoom::OnStartBattleClick(ui::Event&)
{
    if (!_battleBean) return;
    if (_battleBean->state == LobbyBattlecopyBean::InRoom)
        AskToStart();
    else if (_battleBean->state == LobbyBattlecopyBean::Queued)
        CancelQueue();
    else
        EnterBattle();
}

void PanelLobbyRoom::AskToStart()
{
    UIManager::Instance()->ShowMessageBox(Localization::Get("PANELLOBBYROOM_ENTER_BATTLE_TIPS_TITLE"),
                                          Localization::Get("PANELLOBBYROOM_ENTER_BATTLE_TIPS_CONTENT"),
                                          Localization::Get("PANELLOBBYROOM_ENTER_BATTLE_TIPS_BTN"),
                                          Localization::Get("MsgBox_Cancel"), [self = Ref(this)](int32_t index) {
                                              if (self && index == 0) self->StartQueue();
                                          });
}

void PanelLobbyRoom::StartQueue()
{
    if (!_battleBean) return; // the lobby has closed the room meanwhile
    Ask<LobbyRoomIntoQueue, LobbyRequestRes>(this, {.roomId = _roomId, .battlePrototypeId = _battleBean->battleId},
                                             [](const auto&) {});
    SetQueued(true);
}

void PanelLobbyRoom::CancelQueue()
{
    using BoxType = PanelBattleMessageBox::BoxType;
    const bool isOfAll = _roomType != Battlefield::Personal || BattleKinds::isScoreBatttle(_battleBean->battleId);
    const BoxType type = isOfAll ? BoxType::CancelPrepare : BoxType::CancelQueue;
    UIManager::Instance()->AddPopupPanel<PanelBattleMessageBox>()->SetData(_battleBean, type, [self = Ref(this)] {
        if (self) self->SetQueued(false);
    });
}

void PanelLobbyRoom::SetQueued(bool queued)
{
    if (!_battleBean) return;
    _battleBean->state = queued ? LobbyBattlecopyBean::Queued : LobbyBattlecopyBean::InRoom;
    _battleBean->inQueueTime = queued ? 1 : 0;
    if (_data) UpdateRoomInfo();
    LobbyScreen::Current()->UpdateCardMenuData();
}

void PanelLobbyRoom::EnterBattle()
{
    BattleEntry::Instance()->EnterBattleScene(*_battleBean);
    CloseRoom();
}

void PanelLobbyRoom::OnLeaveRoomClick(ui::Event&)
{
    Ask<LobbyLeaveRoomReq, LobbyRequestRes>(
        this, {.roomId = _roomId, .roomType = _roomType, .battlePrototypeId = _battleId}, [](const auto&) {});
}

// Until the room is left.
void PanelLobbyRoom::FollowChat()
{
    ChatChannels& channels = ChatManager::Channels();
    channels.SetCurChannelID(channels.JoinRoomChannel(_roomId));
}

void PanelLobbyRoom::OnChatClick(ui::Event&)
{
    FollowChat();
    ChatManager::Instance()->OpenChat();
}

void PanelLobbyRoom::OnBattleInfoClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelBattleInfoMain>()->SetData(_battleId, 0);
}

void PanelLobbyRoom::CloseRoom()
{
    if (_data)
        GameLobbyManager::Instance()->OnRoomNumChange.Raise(static_cast<int32_t>(_data->members.size()),
                                                            _data->maxMemberCnt);
    Close();
}

void PanelLobbyRoom::OnLobbyRequestRes(const LobbyRequestRes::Data& result)
{
    const bool done = result.ret == 0;
    if (result.reqType == LobbyRoomInfoReq::PROTOCOL_TYPE) return CloseRoom(); // the room is gone
    if (result.reqType == LobbyRoomIntoQueue::PROTOCOL_TYPE && !done) return SetQueued(false);
    if (!done) return;
    if (result.reqType == LobbyRoomIntoQueue::PROTOCOL_TYPE) return LobbyScreen::Current()->RequestDoingBattleCopy();
    if (result.reqType == LobbyLeaveRoomReq::PROTOCOL_TYPE) return HasLeft();
    if (!_data) return; // its members are still to come, as they are now
    if (result.reqType == LobbyRoomChangeLeaderReq::PROTOCOL_TYPE)
        _data->leaderId = _tempLeaderId;
    else if (result.reqType == LobbyKickRoomReq::PROTOCOL_TYPE)
        RemoveMember(kicked);
    else
        return;
    TryUpdateView();
}

void PanelLobbyRoom::HasLeft()
{
    RemoveMember(Session::RoleId());
    if (_battleBean) _battleBean->state = LobbyBattlecopyBean::LeftRoom;
    LobbyScreen::Current()->RequestDoingBattleCopy();
    CloseRoom();
}
