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
    // After a new order to build. Each time engineers are selected it asks by itself.
    void Ask();
    Event<> OnChange;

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
