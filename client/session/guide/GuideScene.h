#pragma once

#include "client/names.h"
#include "engine/maths/Vector.h"
#include "engine/object/Ref.h"
#include "protocol/messages/common/map.h"

#include <optional>

namespace ui {
class Container;
}

// What the tutorial finds and does on the battlefield. client/battle fills it in; without one nothing is found.
class GuideScene {
public:
    static constexpr float Near = 300; // the middle of the camera's second layer
    virtual ~GuideScene() = default;

    // The battle's screen.
    virtual Ref<ui::Container> MainPanel() { return {}; }
    // Objects in view, by their weapon type: the player's own, one of the buildings around the capital or another
    // centre, and somebody else's that is nearest to the capital.
    virtual std::optional<MapObjId> FindOwn(int32_t) { return {}; }
    virtual std::optional<MapObjId> FindNearCapital(int32_t) { return {}; }
    virtual std::optional<MapObjId> FindOther(int32_t) { return {}; }
    virtual bool SeesCapital() { return true; }
    virtual bool IsCity(int32_t) { return false; }

    // Where it stands on the stage; none when it has gone.
    virtual std::optional<Vector2> PlaceOf(const MapObjId&) { return {}; }
    virtual void LookAt(const MapObjId&) {}
    virtual void Select(const MapObjId&) {} // nothing without an id
    virtual bool IsSelected(const MapObjId&) { return false; }
    // As the player's finger.
    virtual void Tap(const MapObjId&) {}

    static GuideScene& Current();
    // None takes it away again.
    static void Set(GuideScene* scene);
};
