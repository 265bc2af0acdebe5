#include "client/lobby/battles/PanelLobbyRoom.h"

#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/UtilityTools.h"
#include "client/lobby/battles/BattleFacts.h"
#include "client/lobby/battles/PanelBattleInfoMain.h"
#include "client/lobby/battles/PanelBattleMessageBox.h"
#include "client/lobby/battles/PanelLobbyRoomPlayerItem.h"
#include "client/session/GameLobbyManager.h"
#include "client/session/LobbyRequest.h"
#include "client/ui/NotOpenYet.h"
#include "client/ui/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

PANEL(PanelLobbyRoom,
      nodes(BattleIcon, BattleName, PlayerNum, GangLimit, RoomPlayNum, GNeedPlayerText, Time, PlayerList, StartBtn,
            LeaveBtn),
      clicks(OnBattleInfoClick, OnChatClick, OnStartBattleClick, OnLeaveRoomClick, OnCloseClick));

using BtnType = LobbyScreen::BattleButton;

bool PanelLobbyRoom::IsInRoom = false;

namespace {

// Of the role's battle.
enum State { Running = 1, InRoom = 3, Queued = 4, Left = 6 };

}

void PanelLobbyRoom::OnCreate()
{
    Listen<LobbyRoomInfoRep>(&PanelLobbyRoom::OnLobbyRoomInfoRep);
    Listen<LobbyRequestRes>(&PanelLobbyRoom::OnLobbyRequestRes);
    GameLobbyManager::Instance()->OnRefreashRoom.Add(this, &PanelLobbyRoom::HandleOnRefreshRoom);
    Every(1, 1, [this] { ShowTime(); });
}

void PanelLobbyRoom::OnDestroy()
{
    IsInRoom = false;
}

void PanelLobbyRoom::SetData(int32_t roomType, int32_t battleId, int64_t roomId)
{
    IsInRoom = true;
    _roomType = roomType;
    _battleId = battleId;
    _roomId = roomId;
    _battleBean = FindBattle();
    if (!_battleBean) GameLobbyManager::Instance()->PanelGameLobby()->RequestDoingBattleCopy();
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
    _data = reply;
    UpdateAfterProtocol();
}

// The battle that the strip holds for this kind of room.
Shared<LobbyBattlecopyBean> PanelLobbyRoom::FindBattle() const
{
    const Ref<LobbyScreen> screen = GameLobbyManager::Instance()->PanelGameLobby();
    if (_roomType != 1) return screen->GetBattleState(BtnType::GangBattle);
    for (BtnType button : {BtnType::RoleBattle, BtnType::ActiviteBattle, BtnType::TiantiBattle})
        if (const auto battle = screen->GetBattleState(button)) return battle;
    return nullptr;
}

// The lobby says that the room has changed, or the strip has got the role's battles anew.
void PanelLobbyRoom::HandleOnRefreshRoom(bool roomChanged)
{
    _battleBean = FindBattle();
    if (_battleBean && _battleBean->state == Running) return EnterBattle();
    if (roomChanged)
        LobbyRequest<LobbyRoomInfoReq>({.roomId = _roomId});
    else if (_data)
        TryUpdateView();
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
    const Battlefield* battlefield = ResourceLoader::GetConfig<TBattlefield>().Get(_data->battlePrototypeId);
    if (battlefield) ShowBattlefield(*battlefield);
    const int32_t state = _battleBean ? _battleBean->state : 0;
    const auto fewest = battlefield ? config::ReadInts(battlefield->player(), ',') : std::vector<int32_t>();
    const int32_t missing = fewest.empty() ? 0 : fewest[0] - static_cast<int32_t>(_data->members.size());
    GNeedPlayerText->SetVisible(state == InRoom && missing > 0);
    GNeedPlayerText->Fill({missing});
    StartBtn->SetText(Localization::Get(state == Queued ? "LOBBY_ROOM_CANCEL_QUEUE" : "LOBBY_ROOM_START"));
    StartBtn->SetEnabled(state == Queued || (battlefield && _battleBean && missing <= 0));
    LeaveBtn->SetEnabled(state != Queued);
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
    if (!_battleBean || _battleBean->state != Queued) return Time->SetText("--");
    // Ranked battles begin for all at one time.
    const int64_t fight = _battleBean->startFightTime, now = GameLobbyManager::ServerTime();
    const bool isRanked = GameLobbyManager::isScoreBatttle(_battleBean->battleId);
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
    LobbyRequestAndWait<LobbyRoomChangeLeaderReq>(
        {.roomId = _roomId, .targetRoleId = role, .battlePrototypeId = _battleId});
}

void PanelLobbyRoom::OnKickMember(int64_t role)
{
    kicked = role;
    LobbyRequestAndWait<LobbyKickRoomReq>({.roomId = _roomId, .targetRoleId = role, .battlePrototypeId = _battleId});
}

void PanelLobbyRoom::RemoveMember(int64_t role)
{
    std::erase_if(_data->members, [&](const auto& member) { return member->roleId == role; });
}

// --- Into the battle, and out of the room

void PanelLobbyRoom::OnStartBattleClick(ui::Event&)
{
    if (!_battleBean) return;
    if (_battleBean->state == InRoom)
        AskToStart();
    else if (_battleBean->state == Queued)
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
    LobbyRequestAndWait<LobbyRoomIntoQueue>({.roomId = _roomId, .battlePrototypeId = _battleBean->battleId});
    SetQueued(true);
}

void PanelLobbyRoom::CancelQueue()
{
    UIManager::Instance()->AddPopupPanel<PanelBattleMessageBox>()->SetData(_battleBean, [self = Ref(this)] {
        if (self) self->SetQueued(false);
    });
}

void PanelLobbyRoom::SetQueued(bool queued)
{
    if (!_battleBean) return;
    _battleBean->state = queued ? Queued : InRoom;
    _battleBean->inQueueTime = queued ? 1 : 0;
    if (_data) UpdateRoomInfo();
    GameLobbyManager::Instance()->PanelGameLobby()->UpdateCardMenuData();
}

void PanelLobbyRoom::EnterBattle()
{
    GameLobbyManager::Instance()->EnterBattleScene(*_battleBean);
    CloseRoom();
}

void PanelLobbyRoom::OnLeaveRoomClick(ui::Event&)
{
    LobbyRequestAndWait<LobbyLeaveRoomReq>({.roomId = _roomId, .roomType = _roomType, .battlePrototypeId = _battleId});
}

void PanelLobbyRoom::OnChatClick(ui::Event&)
{
    ShowNotOpenYet();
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
    if (result.reqType == LobbyRoomIntoQueue::PROTOCOL_TYPE && !done) SetQueued(false);
    if (!done || !_data) return;
    if (result.reqType == LobbyRoomIntoQueue::PROTOCOL_TYPE)
        return GameLobbyManager::Instance()->PanelGameLobby()->RequestDoingBattleCopy();
    if (result.reqType == LobbyLeaveRoomReq::PROTOCOL_TYPE) return HasLeft();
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
    RemoveMember(Session::EnterBattleData->roleId);
    if (_battleBean) _battleBean->state = Left;
    GameLobbyManager::Instance()->PanelGameLobby()->RequestDoingBattleCopy();
    CloseRoom();
}
