/*
 * Asks for a group's name and passes it on, for a new group as well as for one that is renamed.
 * SetData sets the mode and the record; a click on confirm or a submit in the field then runs the
 * same checks. The box closes once a name goes through and stays open after a refusal.
 */
#include "client/chat/groups/PanelChatGroupMessageBox.h"

#include "client/chat/ChatManager.h"
#include "client/chat/ForbidenPhaseManager.h"
#include "client/core/texts/Localization.h"
#include "client/ui/boxes/Confirm.h"
#include "engine/text/Trim.h"

PANEL(PanelChatGroupMessageBox, nodes(GroupNameInput), clicks(OnConfirmClick, OnCloseClick),
      controllers(Enter_IsEmpty, Title_Change));

// Static, so it outlives the box. A creation moves it on whatever name was typed: after two groups
// the default name ends in 3.
int32_t PanelChatGroupMessageBox::_groupIndex = 1;

std::string PanelChatGroupMessageBox::DefaultName()
{
    return Localization::Get("Chat_Group_Default_Name") + std::to_string(_groupIndex);
}

void PanelChatGroupMessageBox::Start()
{
    GroupNameInput->onSubmit.Add(this, &PanelChatGroupMessageBox::OnConfirmClick);
    SetStart();
}

void PanelChatGroupMessageBox::SetData(const Shared<ChannelInfoBean>& data, MessageBoxType messageBoxType)
{
    _data = data;
    _messageBoxType = messageBoxType;
    SkeinPanel::SetData();
}

void PanelChatGroupMessageBox::UpdateView()
{
    SetPage("Title_Change", static_cast<int32_t>(_messageBoxType));
    GroupNameInput->SetText(_data ? _data->channelName : "");
}

// A name with blocked words is cleaned in the field yet still refused, so the player sees the new
// text and has to confirm it himself.
bool PanelChatGroupMessageBox::IsRefused(const std::string& name)
{
    const auto refuse = [](const char* reason) {
        Tell(reason);
        return true;
    };
    if (name.empty()) return refuse("Chat_Change_Name_Tip");
    if (ForbidenPhaseManager::HasBlockWords(name)) {
        GroupNameInput->SetText(ForbidenPhaseManager::RemoveForbidenPhaseByReplace(name));
        return true;
    }
    if (ForbidenPhaseManager::LenStr(name) > ForbidenPhaseManager::LIMIT_LEN) return refuse("CREATE_CHARACTER_ERROR");
    return ForbidenPhaseManager::CheckHasForbidenPhase(name, true);
}

void PanelChatGroupMessageBox::OnConfirmClick(ui::Event&)
{
    const std::string name = Trim(GroupNameInput->GetText());
    GroupNameInput->SetText(name);
    SetPage("Enter_IsEmpty", name.empty());
    // The default name skips the checks, so its localized text can't be refused for its length or
    // wording.
    if (name != DefaultName() && IsRefused(name)) return;
    ChatGroups& groups = ChatManager::Groups();
    if (_messageBoxType == MessageBoxType::ChangeName) {
        // Only a rename reads _data, so it may be null when a group is created.
        if (!groups.UpdateGroupName(_data->channelId, name)) return;
    } else {
        groups.CreateGroup(name);
        _groupIndex++;
    }
    Close();
}
