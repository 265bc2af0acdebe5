#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/client/change.h"

// What shows when a buff begins to work on a map object: often it is an officer who speaks, and then acts.
class BattleBuffManager : public Component {
protected:
    void OnCreate() override;

private:
    void OnNotifyBuffActive(const NotifyBuffActive::Data& notice);
    static Routine StartOfficerSkill(MapObjId id, int32_t buffId);
};
