#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/lobby/social_mail.h"
#include "toolkit/Button.h"
#include "toolkit/Text.h"

#include <functional>

// A mail in the list: a tap opens it, its tick marks it for deletion.
class PanelMailListItem : public SkeinPanel {
public:
    Ref<ui::Button> GOperateBtn;
    Ref<ui::Text> GSenderText, GTitleText, GTimeText;

    using Ticked = std::function<void(int32_t id, bool isSelected)>;
    void SetData(const Shared<LobbyMail>& mailInfo, bool isSelected, Ticked ticked);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);
    void OnOperateClick(ui::Event& event);

    Shared<LobbyMail> _mailInfo;
    bool _isSelected = false;
    Ticked _ticked;
};
