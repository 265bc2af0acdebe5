#pragma once

#include "client/battle/select/PickInfo.h"
#include "engine/object/Object.h"

#include <vector>

// Marks on the map what belongs to the selection: how far it shoots, where its orders lead, and what it attacks.
class SelectHandler : public Component {
public:
    static Ref<SelectHandler> Instance() { return _instance; }

    // The selected object has no orders any more.
    void ClearFlagTarget() { RecycleAllFlagObj(); }

protected:
    void OnCreate() override;
    void Start() override;

private:
    // The only selected object, if it is the player's and in view.
    static Ref<Actor> OwnActor();

    void OnSelectionChange();
    void OnLayerChange(int32_t from, int32_t to);
    void OnExecuteQueueChange(const MapObjId& id);
    void RefreshFlagTargetOnChange();
    void RecycleAllFlagObj();
    void RefreshRange();
    void Watch();
    void ShowAttackTarget();
    void ClearAttackTarget();
    void MarkTarget(Actor& target);

    static Ref<SelectHandler> _instance;

    // The first one stands where the running order leads.
    std::vector<Ref<Object>> flags;
    std::vector<Ref<Object>> effects;
    std::vector<MapObjId> _targetList;
    Ref<Object> _rangeObj;
};
