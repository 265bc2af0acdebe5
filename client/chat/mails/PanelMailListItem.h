#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/lobby/social_mail.h"
#include "toolkit/Button.h"
#include "toolkit/Text.h"

// A mail in the list: a tap opens it, its tick marks it for deletion.
class PanelMailListItem : public SkeinPanel {
public:
    Ref<ui::Button> GOperateBtn;
    Ref<ui::Text> GSenderText, GTitleText, GTimeText;

    void SetData(const Shared<LobbyMail>& mailInfo);
    const Shared<LobbyMail>& MailInfo() const { return _mailInfo; }
    void SetSelectState(bool isSelected) { GOperateBtn->SetSelected(isSelected); }
    bool IsSelected() const { return GOperateBtn->IsSelected(); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);
    void OnOperateClick(ui::Event& event) { event.Stop(); }

    Shared<LobbyMail> _mailInfo;
};
