#pragma once

#include "client/chat/Ticks.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/social_mail.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

// A mail in the list: a tap opens it, its tick marks it for deletion.
class PanelMailListItem : public SkeinPanel {
public:
    Ref<ui::Button> GOperateBtn;
    Ref<ui::Text> GSenderText, GTitleText, GTimeText;

    void SetData(const Shared<LobbyMail>& mailInfo, Ticks& ticks);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);
    void OnOperateClick(ui::Event& event);

    Shared<LobbyMail> _mailInfo;
    Ticks* _ticks = nullptr; // of the list
};
