/*
 * Moves the actor's transform frame by frame between two pieces of news. CheckMoveState chooses
 * the mode from the state: a newer path starts a walk, and a stop too far from the server's
 * position starts a glide. Update then carries on whichever runs until it is done. The two never
 * run together, since TakePath ends the glide and a stop ends the walk before a glide may begin.
 */
#include "client/battle/objects/behaviours/BhMove.h"

#include "client/battle/objects/behaviours/Turning.h"
#include "engine/Clock.h"

#include <algorithm>

constexpr double LERPTIME = 1;

bool BhMove::IsMoving(int32_t state)
{
    // Other states don't matter: MOVE with SpecialBehavior1 still moves, MOVE with ATTACK doesn't.
    constexpr int32_t deciding = 1 << MapObjState::IDLE | 1 << MapObjState::MOVE | 1 << MapObjState::ATTACK |
                                 1 << MapObjState::DEAD | 1 << MapObjState::Loading | 1 << MapObjState::Garrisoning |
                                 1 << MapObjState::Occupying | 1 << MapObjState::Executing |
                                 1 << MapObjState::Executing2;
    return (state & deciding) == 1 << MapObjState::MOVE;
}

void BhMove::CheckMoveState()
{
    if (IsMoving(_actor.StateValue())) {
        // News that brings no newer path must not send the walker back to the first point.
        if (_destListVersion < _actor.PathVersion()) TakePath();
    } else {
        _moving = false;
        const Vector3 position = _actor.TransformPos();
        const Vector2D& server = _actor.ServerPosLogic();
        const float behind = glm::distance(Vector2(position.x, position.z), Vector2(server.x, server.y));
        // Aircraft fly back by themselves.
        const bool flies = _actor.IsAir() && _actor.CurrentPresenter();
        // Small gaps are left alone. At speed 5 an object 7 behind glides, and one 4 behind stays.
        if (!_lerping && !flies && behind > _actor.Speed()) {
            _lerping = true;
            _lerpStartPos = position;
            _lerpStartTime = Clock::Now();
        }
    }
    if (_moving || _lerping) KeepUpdating();

    const auto presenter = _actor.CurrentPresenter();
    if (!presenter) return;
    if (_moving)
        presenter->PlayMoving();
    else if (_actor.HasState(MapObjState::IDLE) && !_actor.HasState(MapObjState::ATTACK) &&
             !_actor.HasState(MapObjState::DEAD))
        presenter->PlayIdle();
}

void BhMove::TakePath()
{
    _destListVersion = _actor.PathVersion();
    _nextWayPointInx = 0;
    _moving = true;
    _lerping = false;
    if (DestList().empty()) return;
    // What shows the way begins at the object too.
    const Vector3 position = _actor.TransformPos();
    const Vector3 way = _actor.OnMap(DestList()[0]) - position;
    // The 8 is a squared distance, so this applies from about 2.8 units on.
    if (glm::dot(way, way) > 8) _actor.BeginPathAt({position.x, position.z});
}

bool BhMove::Update()
{
    if (_moving) _moving = Walk();
    if (_lerping) _lerping = Glide();
    return _moving || _lerping;
}

bool BhMove::Walk()
{
    const auto& points = DestList();
    Vector3 position = _actor.TransformPos();
    float left = Clock::FrameTime() * _actor.Speed();
    // One frame may pass several points. With 5 left and points 2 and then 4 further on, it
    // reaches the first and goes 3 towards the second.
    while (_nextWayPointInx < points.size()) {
        const Vector3 way = _actor.OnMap(points[_nextWayPointInx]) - position;
        const float distance = glm::length(way);
        if (distance > left) {
            Head(way);
            position += way * (left / distance);
            break;
        }
        position += way;
        left -= distance;
        _nextWayPointInx++;
    }
    _actor.SetTransformPos(position);
    return _nextWayPointInx < points.size();
}

// Along the road through the next point, so that who is a little beside it doesn't turn at each point.
void BhMove::Head(Vector3 way)
{
    const auto& points = DestList();
    const size_t from = _nextWayPointInx > 0 ? _nextWayPointInx - 1 : 0;
    Vector3 road{0};
    // Without a second point, or with two in the same place, the road has no direction, and the
    // way to the point serves instead.
    if (from + 1 < points.size()) road = _actor.OnMap(points[from + 1]) - _actor.OnMap(points[from]);
    const Quaternion heading = LookAlong(road == Vector3(0) ? way : road);
    _actor.SetTransformRot(Blend(_actor.TransformRot(), heading, Clock::FrameTime() * 10));
}

bool BhMove::Glide()
{
    // Capped at 1, so that the last step lands exactly on the target, which is read anew each
    // frame.
    const double share = std::min((Clock::Now() - _lerpStartTime) / LERPTIME, 1.0);
    const Vector3 target = _actor.OnMap(_actor.ServerPosLogic());
    _actor.SetTransformPos(_lerpStartPos + (target - _lerpStartPos) * float(share));
    return share < 1;
}
