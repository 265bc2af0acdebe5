#pragma once

#include "client/names.h"
#include "client/session/player/RemindType.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/push.h"

// The red points of the battle screen's buttons, as the lobby tells them while the player is in a battle.
class BattleWndManager : public Component {
public:
    static Ref<BattleWndManager> Instance() { return _instance; }

    // Mail, battle history and pushed messages share a button: each event of one tells whether any of the three is new.
    Event<RemindType, bool> onRedPointRefreshEvent;

    // One of these three is.
    bool HasNews() const { return _mailRedPoint || _battleHistoryRedPoint || _pushMsgRedPoint; }

    void OnMailRedPointChanged(bool hasNew) { Set(RemindType::Mail, _mailRedPoint, hasNew); }

protected:
    void OnCreate() override;

private:
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnPushInfoRes(const LobbyPushInfoRep::Data& reply);
    void Set(RemindType type, bool& point, bool isNew);

    static Ref<BattleWndManager> _instance;
    bool _mailRedPoint = false;
    bool _battleHistoryRedPoint = false;
    bool _pushMsgRedPoint = false;
};
