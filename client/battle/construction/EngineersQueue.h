#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "protocol/messages/ls/facilities.h"

class PathArrows;
struct PickInfo;

// What the selected engineers are still to build.
class EngineersQueue : public Component {
public:
    static Ref<EngineersQueue> Instance() { return _instance; }

    static bool AreSelected() { return Selected() != nullptr; }
    // None while it is not known.
    const FacilityBuildQueue* Get() const;
    // How much a queue holds; 0 when nobody says.
    static int32_t Limit();
    // After a new order to build. Each time engineers are selected it asks by itself.
    void Ask();
    Event<> OnChange;

    // Who asks for queues: the reply names it.
    enum Task { OwnTask = 1, WindowTask = 2, ChooseTask = 3 };
    // For the window in which engineers are chosen: it closes then, and a refusal is told here. The second is the
    // entry's key.
    void MoveToTop(const MapObjId& army, int32_t idx);
    void Delete(const MapObjId& army, int32_t idx);

protected:
    void OnCreate() override;
    void Start() override;

private:
    static const PickInfo* Selected();
    void OnSelectionChange();
    void OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply);

    static Ref<EngineersQueue> _instance;
    MapObjId engineers;
    Shared<FacilityBuildQueue> queue;
    Ref<PathArrows> arrows;
};
