#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/ls/buff.h"

#include <vector>

// What helps or hinders the player on this battlefield. When a buff begins to work on a map object, that shows there:
// often it is an officer who speaks, and then acts.
class BattleBuffManager : public Component {
public:
    static Ref<BattleBuffManager> Instance() { return _instance; }

    // Those in force, the latest first. Each has a row in the table of buffs.
    const std::vector<BattlefieldBuffInfo>& BuffInfoList() const { return _buffs; }
    Signal<> Changed;

protected:
    void OnCreate() override;

private:
    void RequestBuffs();
    void OnBattlefieldBuffListRep(const BattlefieldBuffListRep::Data& reply);
    void OnNotifyBuffActive(const NotifyBuffActive::Data& notice);
    static Routine StartOfficerSkill(MapObjId id, int32_t buffId);

    static Ref<BattleBuffManager> _instance;
    std::vector<BattlefieldBuffInfo> _buffs;
};
