/*
 * Runs the screen of one battle room: its members, its chat and its way through the queue into the
 * battle. SetData must come first, as it sets the ids, looks for the battle on the lobby's strip
 * and requests the members; Take then stores the reply and shows the panel. A room refresh looks
 * the battle up again, and either enters it if it is open or redraws and requests anew. The
 * members are held in _data and the queue state in _battle, which is shared with the strip, so a
 * state changed here is changed there too.
 */
#include "client/lobby/battles/PanelLobbyRoom.h"

#include "client/chat/ChatEmojis.h"
#include "client/chat/PanelChat.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/lobby/battles/BattleFacts.h"
#include "client/lobby/battles/PanelBattleInfoMain.h"
#include "client/lobby/battles/PanelLobbyRoomPlayerItem.h"
#include "client/lobby/strip/PanelBattleMessageBox.h"
#include "client/lobby/strip/PanelGameLobbyBattleState.h"
#include "client/session/battlefield/BattleKinds.h"
#include "client/session/player/LobbyScreen.h"
#include "client/session/scenes/BattleEntry.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/ui/Countdown.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

PANEL(PanelLobbyRoom,
      nodes(BattleIcon, BattleName, PlayerNum, GangLimit, RoomPlayNum, GNeedPlayerText, Time, PlayerList, MessageList,
            EmojiList, Input, StartBtn, LeaveBtn, TitleResourceCom),
      clicks(OnBattleInfoClick, OnPromptClick, OnSendBtnClick, OnEmotionClick, OnStartBattleClick, OnLeaveRoomClick,
             OnCloseClick),
      controllers(time, Emotion_IsShow));

// Set by SetData and cleared by OnDestroy; CloseRoom doesn't touch it directly.
bool PanelLobbyRoom::IsInRoom = false;

void PanelLobbyRoom::OnCreate()
{
    GameLobbyManager::Instance()->OnRefreashRoom.Add(this, &PanelLobbyRoom::HandleOnRefreshRoom);
    Listen<LobbyRequestRes>(&PanelLobbyRoom::OnLobbyRequestRes);
}

void PanelLobbyRoom::Start()
{
    ChatEmojis::OfferFaces(EmojiList, Input, [this] { SetPage("Emotion_IsShow", "off"); });
    Input->SetGlyphs(ChatEmojis::Emojies());
    Input->onSubmit.Add(this, &PanelLobbyRoom::OnSendBtnClick);
    ChatManager::Instance()->onReceiveMsg.Add(this, [this](int64_t, const auto&) { ShowMessages(); });
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData();
    SetStart();
}

void PanelLobbyRoom::OnDestroy()
{
    IsInRoom = false;
    ChatManager::Channels().LeaveRoom();
}

void PanelLobbyRoom::SetData(int32_t roomType, int32_t battleId, int64_t roomId)
{
    IsInRoom = true;
    _roomType = roomType;
    _battleId = battleId;
    _roomId = roomId;
    _battle = FindBattle();
    // Until a refresh finds the battle, State() is 0 and the start button stays disabled.
    if (!_battle) LobbyScreen::Current()->RequestDoingBattleCopy();
    // Hidden until Take has the members, as UpdateView reads _data without a check.
    Panel->SetVisible(false);
    _chatChannelId = ChatManager::Channels().JoinRoomChannel(roomId);
    Request();
}

void PanelLobbyRoom::Request()
{
    AskToShow<LobbyRoomInfoReq, LobbyRoomInfoRep>(this, {.roomId = _roomId}, &PanelLobbyRoom::Take);
}

// It comes in place of the members: the room is no longer his.
void PanelLobbyRoom::OnLobbyRequestRes(const LobbyRequestRes::Data& reply)
{
    // Refusals of other requests, such as a kick or a leave, can come as the same message, so
    // reqType has to single out the one that closes the room.
    if (reply.reqType == LobbyRoomInfoReq::PROTOCOL_TYPE) CloseRoom();
}

void PanelLobbyRoom::Take(const LobbyRoomInfoRep::Data& room)
{
    // OnChangeLeader and RemoveMember edit this data in place, and the next reply replaces it
    // whole.
    _data = Share(room);
    Panel->SetVisible(true);
    SkeinPanel::SetData();
}

// The role may have others besides. One that runs can have left its room behind.
bool PanelLobbyRoom::IsOurs(const LobbyBattlecopyBean& battle) const
{
    // With _battleId 7, a record of battle 7 without a room is ours if it is open, but not while
    // it is queued. A record that names a room must match _roomId, whatever its battle or state.
    return battle.roomId > 0 ? battle.roomId == _roomId
                             : battle.battleId == _battleId && battle.state == LobbyBattlecopyBean::Open;
}

Shared<PanelGameLobbyBattleStateData> PanelLobbyRoom::FindBattle() const
{
    using enum LobbyScreen::BattleButton;
    const auto strip = LobbyScreen::Current()->Owner().Get<PanelGameLobbyBattleState>();
    // The buttons are tried in this order and the first match wins. What is returned is shared
    // with the strip, not a copy.
    for (const auto button : {RoleBattle, ActiviteBattle, TiantiBattle, GangBattle})
        if (const auto shown = strip->GetData(button); shown->battle && IsOurs(*shown->battle)) return shown;
    return nullptr;
}

int32_t PanelLobbyRoom::State() const
{
    // 0 stands for no battle known, so a caller that has seen State() > 0 may use _battle without
    // a further check.
    return _battle ? _battle->State() : 0;
}

void PanelLobbyRoom::HandleOnRefreshRoom()
{
    _battle = FindBattle();
    // Entering also closes the room, so nothing is drawn or requested after it.
    if (State() == LobbyBattlecopyBean::Open) return EnterBattle();
    // Draws the new state at once with the members already held; the request below then brings the
    // current ones. Before the first reply there are no members to draw.
    if (_data) TryUpdateView();
    Request();
}

// --- What is shown

void PanelLobbyRoom::UpdateView()
{
    UpdateRoomInfo();
    UpdatePlayerList();
    ShowMessages();
}

void PanelLobbyRoom::UpdateRoomInfo()
{
    RoomPlayNum->SetText(fmt::format("{}/{}", _data->members.size(), _data->maxMemberCnt));
    const Battlefield* battlefield = Config<TBattlefield>().Get(_data->battlePrototypeId);
    if (battlefield) ShowBattlefield(*battlefield);
    const int32_t state = State();
    // The first number is the fewest members needed. With "10,40" and 7 members, missing is 3 and
    // the queue can't be started; with 12 members it is -2 and the hint is hidden. An empty list
    // demands nobody.
    const auto fewest = battlefield ? config::ReadInts(battlefield->player(), ',') : std::vector<int32_t>();
    const int32_t missing = fewest.empty() ? 0 : fewest[0] - static_cast<int32_t>(_data->members.size());
    GNeedPlayerText->SetVisible(state == LobbyBattlecopyBean::InRoom && missing > 0);
    GNeedPlayerText->Fill({missing});
    StartBtn->SetText(
        Localization::Get(state == LobbyBattlecopyBean::Queued ? "LOBBY_ROOM_CANCEL_QUEUE" : "LOBBY_ROOM_START"));
    // Being queued is enough to enable the button, so the queue can still be cancelled when
    // members have gone and too few remain. Starting needs the battlefield, the battle's record
    // and enough members.
    StartBtn->SetEnabled(state == LobbyBattlecopyBean::Queued || (battlefield && _battle && missing <= 0));
    // The queue has to be cancelled before the role can leave.
    LeaveBtn->SetEnabled(state != LobbyBattlecopyBean::Queued);
    ShowTime();
}

// How many alliances the starting areas hold: area,count|area,count
static std::string GetGangNumLimit(const Battlefield& battlefield)
{
    // "1,2|3,2" gives 4. A sum of 0, as from an empty list, reads as no limit.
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
    // The countdown of an earlier draw must end first, or it would go on writing over the "--".
    Countdown::Stop(Time);
    if (State() != LobbyBattlecopyBean::Queued) return Time->SetText("--");
    // A start time above 0 selects page 1 and is what the label counts to; otherwise page 0 is
    // selected and the label shows the time since the queue began.
    const bool isRanked = _battle->danStartFightTime > 0;
    Panel->GetController("time")->SetSelectedIndex(isRanked);
    if (isRanked)
        Countdown::Show(Time, _battle->danStartFightTime);
    else
        Countdown::ShowSince(Time, _battle->queuedSince);
}

void PanelLobbyRoom::UpdatePlayerList()
{
    auto members = _data->members;
    // The leader goes to the front and the others keep their order: with leader 5, the roles 3, 5,
    // 8 become 5, 3, 8. This sorts a copy of the list, so the order in _data stays.
    std::ranges::stable_partition(members, [&](const auto& member) { return member->roleId == _data->leaderId; });
    SkeinTools::SetGListData<PanelLobbyRoomPlayerItem>(
        PlayerList, members, [&](auto& item, const auto& member, int32_t) { item.SetData(this, member); });
}

// --- Members

void PanelLobbyRoom::OnChangeLeader(int64_t role)
{
    // The new leader is written into _data only after the lobby has agreed, and the redraw then
    // moves the leader's mark and the kick buttons without waiting for new room data.
    Ask<LobbyRoomChangeLeaderReq, LobbyRequestRes>(
        this, {.roomId = _roomId, .targetRoleId = role, .battlePrototypeId = _battleId}, [this, role](const auto&) {
            _data->leaderId = role;
            TryUpdateView();
        });
}

void PanelLobbyRoom::OnKickMember(int64_t role)
{
    Ask<LobbyKickRoomReq, LobbyRequestRes>(
        this, {.roomId = _roomId, .targetRoleId = role, .battlePrototypeId = _battleId}, [this, role](const auto&) {
            RemoveMember(role);
            TryUpdateView();
        });
}

void PanelLobbyRoom::RemoveMember(int64_t role)
{
    // A role no longer in the list changes nothing, as when a refresh has already dropped him.
    std::erase_if(_data->members, [&](const auto& member) { return member->roleId == role; });
}

// --- What they say

void PanelLobbyRoom::ShowMessages()
{
    PanelChat::UpdateMessageList(MessageList, _chatChannelId);
}

void PanelLobbyRoom::OnEmotionClick(ui::Event&)
{
    SetPage("Emotion_IsShow", EmojiList->IsShown() ? "off" : "on");
}

void PanelLobbyRoom::OnSendBtnClick(ui::Event&)
{
    const std::string text = Input->GetText();
    if (text.empty()) return;
    // Text that begins with either prefix isn't sent to the channel; the input is just cleared.
    if (!text.starts_with("/debug") && !text.starts_with("/dl")) {
        if (!ChatManager::Instance()->CanSendMsgNow(text)) return Tell("CHAT_SEND_INTERVAL_ERR");
        // Returning here, as when the sending interval is refused above, keeps the text in the
        // input so that it can be sent again.
        if (!ChatManager::Instance()->SendChatMsg(_chatChannelId, "", Normal, text, true)) return;
    }
    Input->SetText("");
}

// --- Into the battle, and out of the room

void PanelLobbyRoom::OnStartBattleClick(ui::Event&)
{
    if (!_battle) return;
    if (State() == LobbyBattlecopyBean::InRoom)
        AskToStart();
    else if (State() == LobbyBattlecopyBean::Queued)
        CancelQueue();
    else
        EnterBattle();
}

void PanelLobbyRoom::AskToStart()
{
    Confirm(this, "PANELLOBBYROOM_ENTER_BATTLE_TIPS_TITLE",
            Localization::Get("PANELLOBBYROOM_ENTER_BATTLE_TIPS_CONTENT"), [this] { StartQueue(); },
            {.yes = "PANELLOBBYROOM_ENTER_BATTLE_TIPS_BTN"});
}

void PanelLobbyRoom::StartQueue()
{
    if (State() != LobbyBattlecopyBean::InRoom) return; // the lobby has closed the room meanwhile
    Ask<LobbyRoomIntoQueue, LobbyRequestRes>(this, {.roomId = _roomId, .battlePrototypeId = _battle->battle->battleId},
                                             [this](const auto&) {
                                                 // Shows the queue at once by changing the shared
                                                 // record; the list requested next brings the lobby's
                                                 // own account.
                                                 SetQueued(true);
                                                 LobbyScreen::Current()->RequestDoingBattleCopy();
                                             });
}

void PanelLobbyRoom::CancelQueue()
{
    using BoxType = PanelBattleMessageBox::BoxType;
    // The type only picks the page of the box. Whether the role or the room leaves the queue is
    // decided there, by the room id.
    const bool isOfAll = _roomType != Battlefield::Personal || BattleKinds::isScoreBatttle(_battle->battle->battleId);
    const BoxType type = isOfAll ? BoxType::CancelPrepare : BoxType::CancelQueue;
    // The room can be gone by the time the lobby answers, so the callback checks its reference
    // before using it.
    UIManager::Instance()->AddPopupPanel<PanelBattleMessageBox>()->SetData(_battle, type, [self = Ref(this)] {
        if (self) self->SetQueued(false);
    });
}

void PanelLobbyRoom::SetQueued(bool queued)
{
    if (!_battle || !_battle->battle) return;
    _battle->battle->state = queued ? LobbyBattlecopyBean::Queued : LobbyBattlecopyBean::InRoom;
    // This is stamped on cancelling too, but ShowTime reads it only while the battle is queued.
    _battle->queuedSince = ServerClock::Now();
    UpdateRoomInfo();
    LobbyScreen::Current()->UpdateCardMenuData();
}

void PanelLobbyRoom::EnterBattle()
{
    // Both callers have made sure that _battle is set: one by its null check, the other by finding
    // the state Open.
    BattleEntry::Instance()->EnterBattleScene(*_battle->battle);
    CloseRoom();
}

void PanelLobbyRoom::OnLeaveRoomClick(ui::Event&)
{
    Ask<LobbyLeaveRoomReq, LobbyRequestRes>(this,
                                            {.roomId = _roomId, .roomType = _roomType, .battlePrototypeId = _battleId},
                                            [this](const auto&) { HasLeft(); });
}

void PanelLobbyRoom::OnBattleInfoClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelBattleInfoMain>()->SetData(_data->battlePrototypeId, 0);
}

void PanelLobbyRoom::OnPromptClick(ui::Event&)
{
    // Uses the battle from the strip, so the click does nothing until that is known.
    if (State() > 0) UIManager::Instance()->AddPopupPanel<PanelBattleInfoMain>()->SetData(_battle->battle->battleId, 0);
}

void PanelLobbyRoom::CloseRoom()
{
    // Passes on the last known count for whoever shows it outside. Closing a room of 5 reports 5,
    // while HasLeft removes the role first and so reports 4. Without a reply there is no count to
    // report.
    if (_data)
        GameLobbyManager::Instance()->OnRoomNumChange.Raise(static_cast<int32_t>(_data->members.size()),
                                                            _data->maxMemberCnt);
    Close();
}

void PanelLobbyRoom::HasLeft()
{
    RemoveMember(Session::RoleId());
    // The strip shares this record, so the battle is marked as left before the new list arrives.
    if (State() > 0) _battle->battle->state = LobbyBattlecopyBean::LeftRoom;
    LobbyScreen::Current()->RequestDoingBattleCopy();
    CloseRoom();
}
