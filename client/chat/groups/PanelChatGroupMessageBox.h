#pragma once

#include "client/chat/ChatChannel.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/TextInput.h"

// Asks for the name of a group, new or old.
class PanelChatGroupMessageBox : public SkeinPanel {
public:
    enum class MessageBoxType { Create, ChangeName };

    Ref<ui::TextInput> GroupNameInput;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(const Shared<ChannelInfoBean>& data, MessageBoxType messageBoxType);

protected:
    void Start() override;
    void UpdateView() override;

private:
    static std::string DefaultName();
    // The player has been told why, and may find the name cleaned.
    bool IsRefused(const std::string& name);

    static int32_t _groupIndex; // of the next group's default name

    Shared<ChannelInfoBean> _data;
    MessageBoxType _messageBoxType = MessageBoxType::Create;
};
