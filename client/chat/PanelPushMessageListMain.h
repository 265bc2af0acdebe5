#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/lobby/push.h"
#include "toolkit/List.h"

// What has happened while the player was away, and what others ask.
class PanelPushMessageListMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnPushInfoRes(const Shared<LobbyPushInfoRep::Data>& reply);

    Shared<LobbyPushInfoRep::Data> _data;
    float highest = 0; // as designed
};
