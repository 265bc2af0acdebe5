#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/push.h"

#include <deque>

class PanelPushNotifyMain;

// Shows new push messages for a few seconds each, one after the other, over every window.
class PushNotifyManager : public Component {
public:
    static Ref<PushNotifyManager> Instance();

protected:
    void OnCreate() override;

private:
    void OnLobbySynPoolRes(const LobbySynPoolRep::Data& reply);
    void OnNewNotifyRes(const LobbyNewPushInfoRep::Data& reply);
    void Show(std::vector<Shared<LobbyPushInfo>> messages);
    Routine UpdateQueue();
    void Refresh(const Shared<LobbyPushInfo>& message);
    void ClosePopup();

    std::deque<Shared<LobbyPushInfo>> _notifyQueue;
    Ref<PanelPushNotifyMain> _cspushMain;
};
