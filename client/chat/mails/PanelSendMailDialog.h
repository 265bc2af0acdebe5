#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/social_mail.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/TextInput.h"

// A mail to another role, or to the player's alliance. It stays open until the lobby has taken the mail.
class PanelSendMailDialog : public SkeinPanel {
public:
    Ref<ui::TextInput> ReceiverText, TitleText, MailText;
    Ref<ui::Button> IsPushBtn;
    Ref<ui::RichText> MailLimitWordText;
    void OnSelFriendClick(ui::Event& event);
    void OnSenderMailClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    enum SendType { Personal = 1, Gang = 2 };
    void SetData(int32_t sendType, const std::string& receiverName);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnMailChange(ui::Event& event);
    void ShowLength();
    void SendPersonal();
    void SendGang();
    void OnSent();

    int32_t _sendType = 0;
    std::string _receiverName;
};
