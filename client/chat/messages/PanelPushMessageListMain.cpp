/*
 * Shows the lobby's push messages group by group and sends the player's answers to those that ask
 * something. A request goes out when the page is enabled; the reply comes in at OnPushInfoRes,
 * waits for the map texts, and Take then stores it and redraws. The points and the visible lines
 * are both derived from _msgList, _unread and the selected tab. Answers run from the item through
 * OnChoiceMaked to Answer, and are marked in _answered only if something was sent.
 */
#include "client/chat/messages/PanelPushMessageListMain.h"

#include "client/chat/friends/FriendsManager.h"
#include "client/chat/messages/PanelPushMessageItem.h"
#include "client/chat/messages/PushParams.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/player/Reminders.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/RelationAnswer.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/battlefield.h"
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
    Listen<LobbyPushInfoRep>(&PanelPushMessageListMain::OnPushInfoRes); // the page of enemies asks for them, too
    // Friends coming or going make the page ask again, but not while it is hidden, as OnEnable
    // asks anyway when it returns.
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

void PanelPushMessageListMain::SendPushInfoReq()
{
    AskToShow<LobbyPushInfoReq, LobbyPushInfoRep>(this);
}

static PushMsgGroup GroupOf(const LobbyPushInfo& message)
{
    return PanelPushMessages::GetMsgGroup(static_cast<PushMsgType>(message.type));
}

// Messages of a battle name places and people in the words of its map.
void PanelPushMessageListMain::OnPushInfoRes(const LobbyPushInfoRep::Data& reply)
{
    Waiting sign;
    // A reply can also arrive while the page is hidden. Its messages are stored all the same, but
    // the reminder stays on because the player hasn't seen them.
    if (IsActive()) {
        Reminders::Set(RemindType::PushMessage, false); // the player sees them now
        sign = Waiting::For(this);
    }
    std::vector<const Battlefield*> battlefields;
    for (const auto& message : reply.lobbyPushInfoList)
        if (const Battlefield* battlefield = Config<TBattlefield>().Get(message->battleId))
            battlefields.push_back(battlefield);
    // The callback holds its own copies of the list and the waiting sign, since the reply and the
    // local sign may be gone when the texts arrive. The panel may be gone by then too, hence the
    // check.
    Localization::Instance()->LoadMaps(std::move(battlefields),
                                       [panel = Ref(this), list = reply.lobbyPushInfoList, sign] {
                                           if (panel) panel->Take(list);
                                       });
}

// The lobby may call a message new only once.
void PanelPushMessageListMain::Take(const Messages& list)
{
    _msgList = list;
    _answered.clear();
    // Unread ids pile up over several replies instead of being replaced, and the set keeps an id
    // from counting twice: with 5 unread, a list that calls 5 and 9 new leaves two.
    for (const auto& message : list)
        if (message->isNew) _unread[GroupOf(*message)].insert(message->id);
    SetData();
}

void PanelPushMessageListMain::UpdateView()
{
    RefreshPoint();
    RefreshMsgList();
}

PushMsgGroup PanelPushMessageListMain::ShownGroup() const
{
    // The enum begins with None, which has no tab, so index 0 means Lobby (1) and index 1 means
    // Battle (2). The pages of the controller have to keep the order of the enum.
    return static_cast<PushMsgGroup>(GTabCom->GetController("tab")->GetSelectedIndex() + 1);
}

void PanelPushMessageListMain::OnTabChange(ui::Event&)
{
    // Cleared before the redraw, so that the number on the opened tab goes away in the same step.
    _unread[ShownGroup()].clear();
    TryUpdateView();
    GItemList->GetScroll()->ScrollToTop();
}

void PanelPushMessageListMain::RefreshPoint()
{
    const std::pair<PushMsgGroup, Ref<ui::Button>> buttons[] = {
        {PushMsgGroup::Lobby, GLobbyBtn}, {PushMsgGroup::Battle, GBattleBtn}, {PushMsgGroup::Affaris, GAffarisBtn},
        {PushMsgGroup::Gang, GGangBtn},   {PushMsgGroup::Other, GOtherBtn},   {PushMsgGroup::System, GSystemBtn}};
    for (const auto& [group, button] : buttons) {
        // A group with no entry yet gets an empty set here and so counts as 0, which selects the
        // page without a number.
        const size_t unread = _unread[group].size();
        button->GetController("RedPoint_IsShow")->SetSelectedPage(unread > 0 ? "number" : "none");
        button->GetChild("red_number")->SetText(std::to_string(unread));
    }
}

void PanelPushMessageListMain::RefreshMsgList()
{
    // The old lines go back to the pool first, or the new ones would be added below them.
    GItemList->ReturnItems();
    for (const auto& message : _msgList)
        if (GroupOf(*message) == ShownGroup())
            SkeinManager::GListAddItemFromPool<PanelPushMessageItem>(GItemList)->SetData(message, this);
    SetPage("Tips", GItemList->CountChildren() > 0);
}

void PanelPushMessageListMain::OnPushSettingClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelPushSetting");
}

// --- Answers

void PanelPushMessageListMain::OnChoiceMaked(const Shared<LobbyPushInfo>& message, bool accepts)
{
    // If nothing was sent, the question stays open and the player can try again.
    if (!Answer(*message, accepts)) return;
    _answered.insert(message->id);
    if (message->type == static_cast<int32_t>(PushMsgType::GangRequest)) std::erase(_msgList, message);
    // The message is a reference to the item's own _data, and the refill may give that item
    // another message. Don't use it after this call.
    TryUpdateView();
}

// What leads into a battle needs the lobby.
static Ref<GameLobbyManager> FindLobby()
{
    const auto lobby = GameLobbyManager::Instance();
    if (!lobby) Tell("PUSH_MSG_ERROR_1");
    return lobby;
}

// Sends the request's own values back along with the choice, the token included.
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

// False when nothing goes out.
bool PanelPushMessageListMain::Answer(const LobbyPushInfo& message, bool accepts)
{
    const PushParams params = PushParams::Parse(message._paramObj);
    Ref<GameLobbyManager> lobby;
    switch (static_cast<PushMsgType>(message.type)) {
    case PushMsgType::BeChallenged:
        // FindLobby has already told the player why when it gives none.
        if (!(lobby = FindLobby())) return false;
        accepts ? lobby->AcceptMeetBattle(message.id) : lobby->RefuseMeetBattle(message.id);
        return true;
    case PushMsgType::JoinChallengedBattle:
        if (!(lobby = FindLobby())) return false;
        lobby->HandleMeetBattle(accepts, params.battleInstanceId);
        return true;
    case PushMsgType::GangBattleOpened:
    case PushMsgType::BeInvitedToRoom:
        if (!(lobby = FindLobby())) return false;
        // Accepting sends two things, the request to join the room and the reply to the message;
        // refusing sends just the reply.
        if (accepts) lobby->ApplyJoinRoom(params.battlePrototypeId);
        LobbyRequest<LobbyPushReplyReq>({.id = message.id, .agree = accepts});
        return true;
    case PushMsgType::FriendRequest:
        FriendsManager::ResponseAddFriend(message.id, accepts);
        // Fetches the list anew a little later. When it comes, Take empties _answered, so from
        // then on the lobby's list decides whether the request still shows.
        After(1, [this] { AskQuietly<LobbyPushInfoReq, LobbyPushInfoRep>(this); });
        return true;
    case PushMsgType::GangRequest:
        Monitor::context.gangContext = {params.toGangId, params.toGangName};
        Monitor::AgreeGangInvite(params.toGangId, params.toGangName, accepts, "PanelPushMessageListMain");
        GameLobbyManager::HandleInviteGang(accepts, message.id);
        return true;
    case PushMsgType::PersonalDiplomaticRequest:
        AnswerRelation(message, params, accepts);
        return true;
    case PushMsgType::SendBirdInviteIntoGroup:
        LobbyRequest<LobbySendBirdHandleInviteReq>({.id = message.id, .isAgree = accepts});
        return true;
    default:
        // News has nothing to answer, and OnChoiceMaked then marks nothing.
        return false;
    }
}
