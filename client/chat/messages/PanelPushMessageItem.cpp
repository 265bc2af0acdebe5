/*
 * Fills one line of the push message list and passes the player's answer back to that list. The
 * line keeps no state of its own about answers: it asks the list through IsAnswered whenever it is
 * drawn, so it turns to its answered page once the list has noted the answer and refilled itself.
 */
#include "client/chat/messages/PanelPushMessageItem.h"

#include "client/chat/messages/PanelPushMessageListMain.h"
#include "client/core/texts/Localization.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelPushMessageItem, nodes(GIconLoader, GTitleText, GTimeText, GContentText),
      clicks(OnLookBtnClick, OnAcceptBtnClick, OnRefuseBtnClick), controllers(check, relationship, isdot, ShowTitle));

void PanelPushMessageItem::SetData(const Shared<LobbyPushInfo>& message, Ref<PanelPushMessageListMain> list)
{
    _data = message;
    _csMain = list;
    SkeinPanel::SetData();
}

// These are the same eight kinds that PanelPushMessageListMain::Answer has cases for. A kind added
// here alone would show as a question, but its answer would go nowhere.
static bool IsQuestion(PushMsgType type)
{
    using enum PushMsgType;
    return type == BeChallenged || type == JoinChallengedBattle || type == GangBattleOpened ||
           type == BeInvitedToRoom || type == FriendRequest || type == GangRequest ||
           type == PersonalDiplomaticRequest || type == SendBirdInviteIntoGroup;
}

void PanelPushMessageItem::UpdateView()
{
    const auto type = static_cast<PushMsgType>(_data->type);
    const std::string title = PanelPushMessages::GetTitle(*_data);
    GIconLoader->SetUrl(SkeinManager::GetLocalUrl(SkeinManager::Icons, PanelPushMessages::GetMsgSpriteName(type)));
    GTitleText->SetText(title);
    SetPage("ShowTitle", title.empty());
    GContentText->SetText(Localization::TryParseRich(_data->_content));
    GTimeText->SetText(PanelPushMessages::GetTime(*_data));
    SetPage("isdot", _data->isNew);
    SetPage("check", PanelPushMessages::HasLook(type));
    // The list is asked about answers just for questions; news gets its page without that.
    SetPage("relationship", !IsQuestion(type) ? "news" : _csMain->IsAnswered(_data->id) ? "answered" : "question");
}

void PanelPushMessageItem::OnLookBtnClick(ui::Event&)
{
    PanelPushMessages::Look(*_data);
}

void PanelPushMessageItem::Answer(bool accepts)
{
    _csMain->OnChoiceMaked(_data, accepts);
}
