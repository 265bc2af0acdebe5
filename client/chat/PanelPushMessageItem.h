/*
 * Declares the row for one pushed message, whose two buttons differ only in the answer they send.
 */
#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/RichText.h"
#include "toolkit/Text.h"

// News, or a question that the player answers here.
class PanelPushMessageItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GTimeText;
    Ref<ui::RichText> GContentText;
    void OnAcceptBtnClick(ui::Event&) { Answer(true); }
    void OnRefuseBtnClick(ui::Event&) { Answer(false); }

    void SetData(const Shared<LobbyPushInfo>& message);

protected:
    void UpdateView() override;

private:
    // Needs the message from SetData, since the ids and the token it sends are read from there.
    void Answer(bool agrees);

    Shared<LobbyPushInfo> _data;
};
