/*
 * Shows a message from another player, switches it between its own words and a translation, and
 * offers a menu about the sender. SetData stores the message and UpdateView draws it, translated
 * if a translation is already known; clicks on Translate end in RefreshMessage as well, so both
 * paths word the message alike. OnItemClick takes the entries from MenuFor and passes the chosen
 * key to MenuCallback, which handles gangs, blocking and looking at a place here and leaves the
 * other keys to RoleMenu.
 */
#include "client/chat/PanelChatOtherItem.h"

#include "client/chat/ChatManager.h"
#include "client/chat/ChatTranslation.h"
#include "client/chat/PanelChat.h"
#include "client/chat/friends/FriendsManager.h"
#include "client/chat/friends/RoleMenu.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/PlayerState.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"

PANEL(PanelChatOtherItem,
      nodes(Message, SendTime, RoleName, GangName, Avatar, GangFlag, MsgBgLoader, MedalList, Translate),
      clicks(OnTranslateClick, OnItemClick), controllers(League_IsShow, Bubble, Direction_IsShow));

void PanelChatOtherItem::SetData(const Shared<RecvMessageBean>& data)
{
    _data = data;
    SkeinPanel::SetData();
}

void PanelChatOtherItem::UpdateView()
{
    ShowSender();
    const bool isPlace = _data->msgType == Position || _data->msgType == GangMarking;
    Translate->SetVisible(!isPlace && CanBeTranslated(*_data));
    std::string known;
    // One lookup does two things: its result sets the button, and the text it finds lands in known
    // for the next line.
    Translate->SetSelected(GameUtils::FindTranslation(_data->_message, known));
    RefreshMessage(Translate->IsSelected() ? known : _data->_message);
    // The battle is compared only while the player is in one; a message from any other battle gets
    // no direction.
    SetPage("Direction_IsShow", GameUtils::IsInBattle() && _data->fromBattleId == Session::EnterBattleData->id);
}

// Places are put into words by the client itself.
void PanelChatOtherItem::RefreshMessage(const std::string& sContent)
{
    // Works on a copy, because the message is shared and its original words are still needed to
    // switch back.
    RecvMessageBean shown = *_data;
    if (shown.msgType != Position && shown.msgType != GangMarking) shown._message = sContent;
    ShowWords(ChatWords::Of(shown));
}

void PanelChatOtherItem::OnTranslateClick(ui::Event&)
{
    // An unselected button means that the original is wanted. The translation is forgotten too, so
    // that UpdateView doesn't bring it back.
    if (!Translate->IsSelected()) {
        GameUtils::ForgetTranslation(_data->_message);
        return RefreshMessage(_data->_message);
    }
    // The row may show another message by the time the translation is there, or the player its own words again.
    GameUtils::Translate(*this, *_data, _data->_message, [this, asked = _data](const std::string& translated) {
        if (_data == asked && Translate->IsSelected()) RefreshMessage(translated);
    });
}

// --- What the player can do with the sender

void PanelChatOtherItem::OnItemClick(ui::Event& event)
{
    // The menu holds the message and not the row, so a late choice still concerns the sender who
    // was tapped.
    UIManager::Instance()->ShowCommonPopUpMenu(
        event.place, MenuFor(*_data), [data = _data](int32_t, const std::string& key) { MenuCallback(*data, key); });
}

// Inviting and joining need exactly one of the two to be in a gang. With the sender in one and the
// player in none, the menu offers private chat, mail, joining, details, friend and block.
std::vector<std::string> PanelChatOtherItem::MenuFor(const RecvMessageBean& data)
{
    const bool isInGang = data.fromGangId > 0, isOwnInGang = ChatManager::GetGangID() > 0;
    std::vector<std::string> items{RoleMenu::PrivateChat, RoleMenu::Mail};
    if (!isInGang && isOwnInGang) items.push_back(RoleMenu::InviteToGang);
    if (isInGang && !isOwnInGang) items.push_back("POPUP_MENU_JION_GANG");
    if (isInGang) items.push_back(RoleMenu::Details);
    items.insert(items.end(), {RoleMenu::AddFriend, RoleMenu::Block});
    if (GameUtils::IsInBattle() && !ChatManager::Channels().CheckCurrentChannel(CHAT_CHANNEL_LOBBY))
        items.push_back("POPUP_MENU_LOOK_AT");
    return items;
}

static void LookAtCapital(const RecvMessageBean& data)
{
    const int32_t battle = Session::EnterBattleData->id;
    if (!GameUtils::IsInBattle()) return;
    // A coordinate of 1 or less counts as no place. In battle 7, a message from battle 7 at (1,
    // 40) gives the first text and one from battle 9 the second; with battle 0 and a valid place
    // the view moves.
    if (data.pos.x <= 1 || data.pos.y <= 1 || (data.fromBattleId > 0 && data.fromBattleId != battle))
        return Tell(data.fromBattleId == battle ? "POPUP_MENU_LOOK_AT_ERR" : "POPUP_MENU_LOOK_AT_ERR2");
    BattleScene::Current().LookAtLogicPos(data.pos);
    if (const auto chat = PanelChat::Instance()) chat->CloseChat();
}

static void ShowGang(const RecvMessageBean& data)
{
    constexpr bool withBattlefield = true;
    Monitor::context.gangContext = {data.fromGangId, data._fromGangName};
    UIManager::Instance()->OpenPanel("PanelGangInfo", data.fromGangId, withBattlefield);
}

void PanelChatOtherItem::MenuCallback(const RecvMessageBean& data, const std::string& key)
{
    const bool isInWorld = ChatManager::Channels().CheckCurrentChannel(CHAT_CHANNEL_LOBBY);
    const auto& entry = *Session::EnterBattleData;
    // Only tells Monitor about the invitation. The key matches no branch below, so it goes on to
    // RoleMenu::Choose.
    if (key == RoleMenu::InviteToGang) {
        Monitor::context.gangContext = {entry.gangId, entry._gangName};
        Monitor::InviteJoinGang(entry.gangId, entry._gangName, data.fromRoleId, "PanelChatOtherItem");
    }
    // Joining from the lobby channel is refused unless the player is in the lobby. For blocking,
    // the name is copied into the answer's callback, as data is only borrowed for this call.
    if (key == "POPUP_MENU_JION_GANG" && isInWorld && !GameUtils::IsInLobby())
        Tell("PUSH_MSG_ERROR_1");
    else if (key == "POPUP_MENU_JION_GANG")
        ShowGang(data);
    else if (key == RoleMenu::Block)
        Confirm(FriendsManager::Instance().Get(), "MESSAGE_BOX_TITLE",
                Localization::Rich("MsgBox_Friends_AddBlack", {data._fromName}),
                [name = data._fromName] { FriendsManager::Instance()->RequestAddBlack(name); });
    else if (key == "POPUP_MENU_LOOK_AT")
        LookAtCapital(data);
    else
        RoleMenu::Choose(key, {.id = data.fromRoleId, .name = data._fromName});
}
