#pragma once

#include "client/events/comeback/ComebackSide.h"
#include "toolkit/widgets/Text.h"

// For whoever invites others to return: his code, and his tasks.
class PanelComebackInvitePage : public ComebackSide {
public:
    Ref<ui::Text> GCodeText, GInviteNumText;
    void OnCopyClick(ui::Event& event);

protected:
    void UpdateView() override;
};
