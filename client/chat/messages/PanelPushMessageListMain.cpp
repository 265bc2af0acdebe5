#include "client/chat/messages/PanelPushMessageListMain.h"

#include "client/chat/friends/FriendsManager.h"
#include "client/chat/messages/PanelPushMessageItem.h"
#include "client/chat/messages/PushParams.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/player/Reminders.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/RelationAnswer.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "engine/Clock.h"
#include "protocol/messages/lobby/chat.h"
#include "protocol/messages/lobby/gang_battle.h"
#include "protocol/messages/lobby/gang_join.h"
#include "protocol/messages/ls/relation.h"

PANEL(PanelPushMessageListMain,
      nodes(GLobbyBtn, GBattleBtn, GAffarisBtn, GGangBtn, GOtherBtn, GSystemBtn, GTabCom, GItemList),
      clicks(OnPushSettingClick), controllers(Tips));

// --- The list

void PanelPushMessageListMain::OnCreate()
{
    Listen<LobbyRequestRes>(&PanelPushMessageListMain::OnLobbyRequestRes);
    Listen<LobbyNewPushInfoRep>(&PanelPushMessageListMain::OnNews);
    FriendsManager::Instance()->OnFriendsOnlineCountChange.Add(this, [this](int32_t) {
        if (IsActive()) SendPushInfoReq();
    });
}

void PanelPushMessageListMain::OnEnable()
{
    SendPushInfoReq();
}

void PanelPushMessageListMain::Start()
{
    GTabCom->GetController("tab")->onChange.Add(this, &PanelPushMessageListMain::OnTabChange);
    SetStart();
}

void PanelPushMessageListMain::OnNews(const LobbyNewPushInfoRep::Data&)
{
    if (IsActive()) SendPushInfoReq();
}

// Whoever reads is not held up by news.
void PanelPushMessageListMain::SendPushInfoReq()
{
    AskToShow<LobbyPushInfoReq, LobbyPushInfoRep>(this, {}, &PanelPushMessageListMain::OnPushInfoRes, {},
                                                  _msgList.empty() ? Asking::Data : Asking::Quietly);
}

static bool IsSame(const Shared<LobbyPushInfo>& a, const Shared<LobbyPushInfo>& b)
{
    return a->id == b->id && a->type == b->type && a->time == b->time;
}

// Messages of a battle name places and people in the words of its map.
void PanelPushMessageListMain::OnPushInfoRes(const LobbyPushInfoRep::Data& reply)
{
    Reminders::Set(RemindType::PushMessage, false); // the player sees them now
    std::vector<const Battlefield*> battlefields;
    for (const auto& message : reply.lobbyPushInfoList)
        if (const Battlefield* battlefield = Config<TBattlefield>().Get(message->battleId))
            battlefields.push_back(battlefield);
    const auto show = [panel = Ref(this), list = reply.lobbyPushInfoList, came = Clock::Now()] {
        if (!panel) return;
        panel->KeepMarks(list);
        panel->_msgList = list;
        panel->ForgetAnswers(came);
        panel->_seen = {panel->ShownGroup()};
        panel->SetData();
    };
    Localization::Instance()->LoadMaps(std::move(battlefields), show);
}

// What was answered is in no new list, unless it is asked again. But one that was asked for before tells nothing of it,
// however long it takes; nor does one that comes right after the answer, which may have been slower.
void PanelPushMessageListMain::ForgetAnswers(double listCame)
{
    constexpr double OnItsWay = 1; // seconds
    std::erase_if(_answers, [listCame](const Given& each) {
        return !each.isOlderListComing && listCame - each.time >= OnItsWay;
    });
    for (Given& each : _answers)
        each.isOlderListComing = false;
}

void PanelPushMessageListMain::UpdateView()
{
    RefreshPoint();
    RefreshMsgList();
}

PushMsgGroup PanelPushMessageListMain::ShownGroup() const
{
    return static_cast<PushMsgGroup>(GTabCom->GetController("tab")->GetSelectedIndex() + 1);
}

void PanelPushMessageListMain::OnTabChange(ui::Event&)
{
    _seen.insert(ShownGroup());
    TryUpdateView();
    GItemList->GetScroll()->ScrollToTop();
}

static PushMsgGroup GroupOf(const LobbyPushInfo& message)
{
    return PanelPushMessages::GetMsgGroup(static_cast<PushMsgType>(message.type));
}

// The lobby calls a message new once. The player may not have opened its group yet.
void PanelPushMessageListMain::KeepMarks(const Messages& list) const
{
    for (const auto& message : list)
        for (const auto& known : _msgList)
            if (IsSame(known, message)) message->isNew = known->isNew && !_seen.contains(GroupOf(*known));
}

void PanelPushMessageListMain::RefreshPoint()
{
    std::map<PushMsgGroup, int32_t> unread;
    for (const auto& message : _msgList)
        if (message->isNew && !_seen.contains(GroupOf(*message))) unread[GroupOf(*message)]++;
    const std::pair<PushMsgGroup, Ref<ui::Button>> buttons[] = {
        {PushMsgGroup::Lobby, GLobbyBtn}, {PushMsgGroup::Battle, GBattleBtn}, {PushMsgGroup::Affaris, GAffarisBtn},
        {PushMsgGroup::Gang, GGangBtn},   {PushMsgGroup::Other, GOtherBtn},   {PushMsgGroup::System, GSystemBtn}};
    for (const auto& [group, button] : buttons) {
        button->GetController("RedPoint_IsShow")->SetSelectedPage(unread[group] > 0 ? "number" : "none");
        button->GetChild("red_number")->SetText(std::to_string(unread[group]));
    }
}

PanelPushMessageListMain::Messages PanelPushMessageListMain::ShownMessages() const
{
    Messages shown;
    std::ranges::copy_if(_msgList, std::back_inserter(shown),
                         [this](const auto& message) { return GroupOf(*message) == ShownGroup(); });
    return shown;
}

// New ones come above the others. Whoever has scrolled down goes on reading where he is.
void PanelPushMessageListMain::RefreshMsgList()
{
    const Messages messages = ShownMessages();
    GItemList->ReturnItems();
    for (const auto& message : messages)
        SkeinManager::GListAddItemFromPool<PanelPushMessageItem>(GItemList)->SetData(message, this);
    SetPage("Tips", !messages.empty());
    const auto known =
        std::ranges::find_if(messages, [this](const auto& each) { return _first && IsSame(each, _first); });
    _first = messages.empty() ? nullptr : messages.front();
    ui::Scroll& scroll = *GItemList->GetScroll();
    const engine::Vector2 position = scroll.GetPosition();
    if (known == messages.begin() || known == messages.end() || position.y <= 0) return;
    const auto newer = static_cast<int>(known - messages.begin());
    scroll.SetPosition(position + GItemList->GetChild(newer)->GetPlace() - GItemList->GetChild(0)->GetPlace());
}

void PanelPushMessageListMain::OnPushSettingClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelPushSetting");
}

// --- Answers

std::optional<bool> PanelPushMessageListMain::AnswerTo(const LobbyPushInfo& message) const
{
    for (const Given& each : _answers)
        if (each.message == message.id && each.type == message.type) return each.accepts;
    return {};
}

void PanelPushMessageListMain::OnChoiceMaked(const Shared<LobbyPushInfo>& message, bool accepts)
{
    if (AnswerTo(*message).has_value()) return;
    const bool isCall = static_cast<PushMsgType>(message->type) == PushMsgType::JoinChallengedBattle;
    if (accepts || !isCall) return Choose(message, accepts);
    Confirm(this, "REFUSE", Localization::Get("REFUSE_WAR"), [this, message] { Choose(message, false); });
}

void PanelPushMessageListMain::Choose(const Shared<LobbyPushInfo>& message, bool accepts)
{
    if (AnswerTo(*message).has_value()) return;
    const bool isListComing = ShownData::IsAsking(*this);
    const int32_t request = Answer(*message, accepts);
    if (request == NotNow) return;
    _answers.push_back({message->id, message->type, accepts, request, Clock::Now(), isListComing});
    if (message->type == static_cast<int32_t>(PushMsgType::GangRequest)) std::erase(_msgList, message);
    TryUpdateView();
}

// The question is open again.
void PanelPushMessageListMain::OnLobbyRequestRes(const LobbyRequestRes::Data& result)
{
    const auto refused = std::ranges::find(_answers.rbegin(), _answers.rend(), result.reqType, &Given::request);
    if (result.ret == 0 || refused == _answers.rend()) return;
    _answers.erase(std::next(refused).base());
    SendPushInfoReq();
}

// What leads into a battle needs the lobby.
static Ref<GameLobbyManager> FindLobby()
{
    const auto lobby = GameLobbyManager::Instance();
    if (!lobby) Tell("PUSH_MSG_ERROR_1");
    return lobby;
}

static void AnswerRelation(const LobbyPushInfo& message, const PushParams& params, bool accepts)
{
    RelationAnswer::Send({.select = accepts ? ResponseRelation::Agree : ResponseRelation::Reject,
                          .typeId = params.personalRelationType,
                          .srcRole = params.fromRoleId,
                          ._srcName = params.fromRoleName,
                          .sceneId = static_cast<int32_t>(params.battleInstanceId),
                          .pushId = message.id,
                          .relationReqToken = params.relationReqToken});
}

// Gives the request that went out.
int32_t PanelPushMessageListMain::Answer(const LobbyPushInfo& message, bool accepts)
{
    const PushParams params = PushParams::Parse(message._paramObj);
    Ref<GameLobbyManager> lobby;
    switch (static_cast<PushMsgType>(message.type)) {
    case PushMsgType::BeChallenged:
        if (!(lobby = FindLobby())) return NotNow;
        accepts ? lobby->AcceptMeetBattle(message.id) : lobby->RefuseMeetBattle(message.id);
        return accepts ? LobbyMeetbattleAcceptChallengeReq::PROTOCOL_TYPE
                       : LobbyMeetbattleRefuseChallengeReq::PROTOCOL_TYPE;
    case PushMsgType::JoinChallengedBattle:
        if (!(lobby = FindLobby())) return NotNow;
        lobby->HandleMeetBattle(accepts, params.battleInstanceId);
        return LobbyHandleMeetBattleReq::PROTOCOL_TYPE;
    case PushMsgType::GangBattleOpened:
    case PushMsgType::BeInvitedToRoom:
        if (!(lobby = FindLobby())) return NotNow;
        if (accepts) lobby->ApplyJoinRoom(params.battlePrototypeId);
        LobbyRequest<LobbyPushReplyReq>({.id = message.id, .agree = accepts});
        return LobbyPushReplyReq::PROTOCOL_TYPE;
    case PushMsgType::FriendRequest:
        FriendsManager::ResponseAddFriend(message.id, accepts);
        After(1, [this] { SendPushInfoReq(); });
        return LobbyHandleAddFriendReq::PROTOCOL_TYPE;
    case PushMsgType::GangRequest:
        Monitor::context.gangContext = {params.toGangId, params.toGangName};
        Monitor::AgreeGangInvite(params.toGangId, params.toGangName, accepts, "PanelPushMessageListMain");
        GameLobbyManager::HandleInviteGang(accepts, message.id);
        return LobbyHandleGangInviteReq::PROTOCOL_TYPE;
    case PushMsgType::PersonalDiplomaticRequest:
        AnswerRelation(message, params, accepts);
        return ResponseRelation::PROTOCOL_TYPE;
    case PushMsgType::SendBirdInviteIntoGroup:
        LobbyChoice<LobbySendBirdHandleInviteReq>({.id = message.id, .isAgree = accepts});
        return LobbySendBirdHandleInviteReq::PROTOCOL_TYPE;
    default:
        return NotNow;
    }
}
