#pragma once

#include "client/names.h"
#include "engine/object/Ref.h"

#include <cstdint>

namespace ui {
class Container;
}
namespace qv {
struct MapObjId;
struct Policy;
struct Vector2D;
struct ViewParam;
}

// What the session asks of the battlefield that is drawn. client/battle fills it in; without one nothing happens.
class BattleScene {
public:
    virtual ~BattleScene() = default;

    // Makes the scene's objects: camera, ground, managers. Game, PlayerManager and GameManager are there already.
    virtual void Build() = 0;

    virtual void SetViewParam(const ViewParam& view) = 0;
    virtual ViewParam GetViewParam() = 0;
    // The ground around the camera is there.
    virtual bool IsTerrainIdle() = 0;
    virtual void LookAtLogicPos(const Vector2D& position) = 0;
    // A city there has rules of its own.
    virtual bool IsSpecialCity(const Vector2D& position) = 0;
    virtual void RequestCameraViewSet() = 0;
    // After a change of how they look.
    virtual void RebuildObjects() = 0;
    // A scripted tour of the camera plays.
    virtual bool IsPlayingTrip() = 0;

    // Marks the buildings' states out of date and asks for them.
    virtual void RequestBuildingStateUpdate() = 0;
    virtual void ShowPolicyEffect(const MapObjId& target, const Policy& policy) = 0;
    // The countdown at a point where enemies appear, in seconds; -1 takes it away.
    virtual void ShowRefreshPoint(int32_t id, const Vector2D& position, int64_t refreshTime) = 0;
    // How the battle stands, for those who are new.
    virtual void ShowSituation() = 0;
    // Forced, also when the same orders are offered.
    virtual void UpdateCommandsBar(bool force) = 0;
    // All that stands before the map; none before it is there.
    virtual Ref<ui::Container> MainScreen() = 0;

    static BattleScene& Current();
    // None takes it away again.
    static void Set(BattleScene* scene);
};
