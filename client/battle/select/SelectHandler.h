#pragma once

#include "client/battle/select/PickInfo.h"
#include "engine/object/Object.h"
#include "protocol/messages/ls/view.h"

#include <vector>

// Marks on the map what belongs to the selection: how far it shoots, where its orders lead, and what it attacks.
class SelectHandler : public Component {
public:
    static Ref<SelectHandler> Instance() { return _instance; }

    // A place to which an order leads, by the order's event type.
    struct DestPoint {
        int32_t pointType;
        Vector2D pointPos;
    };
    // In place of those that are there.
    void ShowFlagOnTargetPos(const std::vector<DestPoint>& points);
    // Those of the selected object's orders.
    void RefreshFlagTargetOnChange();
    // The selected object has no orders any more.
    void ClearFlagTarget() { RecycleAllFlagObj(); }

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;

private:
    // The only selected object, if it is the player's and in view.
    static Ref<Actor> OwnActor();

    void OnSelectionChange();
    void OnLayerChange(int32_t from, int32_t to);
    void OnExecuteQueueChange(const MapObjId& id);
    void RecycleAllFlagObj();
    void RefreshRange();
    static float RangeToShow(const Ref<Actor>& actor);
    void Watch();
    void ShowAttackTarget();
    void ClearAttackTarget();
    void MarkTarget(Actor& target, bool isAttacked);
    void OnShortcutInfoRes(const ShortcutInfoRes::Data& info);

    static Ref<SelectHandler> _instance;

    // The first one stands where the running order leads.
    std::vector<Ref<Object>> _flags;
    std::vector<Ref<Object>> _effects;
    std::vector<MapObjId> _targetList;
    // What the selected object is ordered to act on, before it does.
    MapObjId _targetId;
    Ref<Object> _rangeObj;
};
