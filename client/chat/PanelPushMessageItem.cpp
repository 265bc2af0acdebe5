/*
 * Shows one pushed message with its title, time and content, and sends the player's answer when it
 * is a request about a personal relation. SetData stores the message and UpdateView fills the row
 * from it. Both buttons end in Answer, which reads the request's parameters from the same stored
 * message.
 */
#include "client/chat/PanelPushMessageItem.h"

#include "client/chat/PushParams.h"
#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/UtilityTools.h"
#include "client/session/RelationAnswer.h"
#include "config/tables/settings.h"
#include "toolkit/Format.h"

PANEL(PanelPushMessageItem, nodes(GTitleText, GTimeText, GContentText), clicks(OnAcceptBtnClick, OnRefuseBtnClick),
      controllers(relationship, isdot));

// These values are compared with the message's type. The three share the titles in GetTitle, but
// only 60 is a question to answer.
enum PushMsgType { PersonalDiplomaticRequest = 60, AgreePersonalRelation = 62, RefusePersonalRelation = 63 };

void PanelPushMessageItem::SetData(const Shared<LobbyPushInfo>& message)
{
    _data = message;
    SkeinPanel::SetData();
}

static std::string GetTitle(const LobbyPushInfo& message)
{
    // The type doesn't tell which relation is meant, so the title comes from the parameters: a
    // request of type 60 with ToFriend gets the alliance title. An unknown relation leaves the
    // title empty.
    if (message.type == PersonalDiplomaticRequest || message.type == AgreePersonalRelation ||
        message.type == RefusePersonalRelation)
        switch (PushParams::Parse(message._paramObj).personalRelationType) {
        case ResponseRelation::ToEnemy:
            return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_WAR");
        case ResponseRelation::ToFriend:
            return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_ALLIANCE");
        case ResponseRelation::ToNeutral:
            return Localization::Get("PUSH_MSG_TITLE_PERSONAL_RELATION_MIDDLE");
        default:
            return "";
        }
    // Other types take their title from the table; a type without a row there gives an empty
    // title.
    const PushSwitch* kind = ResourceLoader::GetConfig<TPushSwitch>().Get(message.type);
    return kind ? kind->description() : "";
}

void PanelPushMessageItem::UpdateView()
{
    GTitleText->SetText(GetTitle(*_data));
    GContentText->SetText(_data->content());
    GTimeText->SetText(ui::Format("{0:yyyy-MM-dd HH:mm}", {ui::Moment{UtilityTools::UtcToServerTime(_data->time)}}));
    Panel->GetController("isdot")->SetSelectedIndex(_data->isNew);
    // The comparison serves as the page index: 1 for a request, 0 for all else.
    Panel->GetController("relationship")->SetSelectedIndex(_data->type == PersonalDiplomaticRequest);
}

void PanelPushMessageItem::Answer(bool agrees)
{
    const PushParams params = PushParams::Parse(_data->_paramObj);
    RelationAnswer::Send({.select = agrees ? ResponseRelation::Agree : ResponseRelation::Reject,
                          .typeId = params.personalRelationType,
                          .srcRole = params.fromRoleId,
                          ._srcName = params.fromRoleName,
                          .sceneId = static_cast<int32_t>(params.battleInstanceId),
                          .pushId = _data->id,
                          .relationReqToken = params.relationReqToken});
    // The page turns as soon as the answer is sent, without waiting for a reply.
    Panel->GetController("relationship")->SetSelectedPage("answered");
}
