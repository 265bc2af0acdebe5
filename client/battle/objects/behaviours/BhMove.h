#pragma once

#include "client/battle/objects/Actor.h"

// Walks an object along the way that the server gave, between its news, and lets one that has stopped glide to where
// the server knows it.
class BhMove : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    // By its state: what fights, loads or works stands still whatever way it has.
    static bool IsMoving(int32_t state);

    const std::vector<Vector2D>& DestList() const { return _actor.Attr().destList; }
    int32_t NextWayPointInx() const { return int32_t(_nextWayPointInx); }

    void Begin() override { CheckMoveState(); }
    void HandleOnChanged() override { CheckMoveState(); }
    void OnModelChanged() override { CheckMoveState(); }
    bool Update() override;

private:
    void CheckMoveState();
    void TakePath();
    bool Walk();
    void Head(Vector3 way);
    bool Glide();

    int32_t _destListVersion = 0;
    size_t _nextWayPointInx = 0;
    bool _moving = false;
    bool _lerping = false;
    Vector3 _lerpStartPos{0};
    double _lerpStartTime = 0;
};
