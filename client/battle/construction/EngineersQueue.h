#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/codec/Map.h"
#include "protocol/messages/ls/facilities.h"

class PathArrows;
struct PickInfo;

// What the player's engineers are still to build, as the server has told it last. Each time engineers are selected it
// asks by itself.
class EngineersQueue : public Component {
public:
    static Ref<EngineersQueue> Instance() { return _instance; }

    static bool AreSelected() { return Selected() != nullptr; }
    // How much a queue holds; 0 when nobody says.
    static int32_t Limit();

    // None while it is not known.
    const FacilityBuildQueue* Of(const MapObjId& army) const;
    const FacilityBuildQueue* OfSelected() const;
    Signal<> OnChange;

    // After a new order to build.
    void Refresh();
    // Who asks for queues: the reply names it.
    enum Task { OwnTask = 1, WindowTask = 2, ChooseTask = 3 };
    // What whoever has asked for this army's queue was answered.
    void Take(const MapObjId& army, const LogicFacilityBuildQueueRep::Data& answer);
    // The entry is named by its key.
    void MoveToTop(Task task, const MapObjId& army, int32_t idx);
    void Delete(Task task, const MapObjId& army, int32_t idx);
    void Clear(const MapObjId& army);

protected:
    void OnCreate() override;
    void Start() override;

private:
    static const PickInfo* Selected();
    void OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply);
    void Change();

    static Ref<EngineersQueue> _instance;
    Map<MapObjId, Shared<FacilityBuildQueue>> _queues; // by army
    Ref<PathArrows> _arrows;
};
