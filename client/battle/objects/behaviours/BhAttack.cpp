/*
 * Turns an attacking actor towards its aim and from time to time tells the model to shoot, or to
 * move while it is still turning. CheckAttackState sets the updates going; Update ends them when
 * the model or the attack is gone.
 */
#include "client/battle/objects/behaviours/BhAttack.h"

#include "client/battle/map/Common.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/behaviours/Turning.h"
#include "engine/Clock.h"

// What the model shoots at is told now and then.
constexpr int32_t FRAMES_PER_CHECK = 30;
constexpr float FacingIt = 5;

bool BhAttack::IsAttacking() const
{
    return _actor.HasTarget() && _actor.HasState(MapObjState::ATTACK);
}

void BhAttack::CheckAttackState()
{
    if (IsAttacking()) KeepUpdating();
}

std::optional<BhAttack::Aim> BhAttack::FindAim() const
{
    if (!_actor.HasTarget()) return {};
    if (const Ref<Actor> target = ActorManager::Instance()->TryGetActor(_actor.TargetId()))
        return Aim{target, target->TransformPos()};
    // The default id stands for an attack on a place. A real id without an actor here gives an aim
    // only to those that shoot blindly.
    const bool attacksPlace = _actor.TargetId() == MapObjId();
    if (attacksPlace || ShootsBlindly()) return Aim{{}, _actor.TargetLogicPos()};
    return {};
}

bool BhAttack::TurnTo(Vector3 place)
{
    const Vector3 way = place - _actor.TransformPos();
    // Nearer than about 0.32 on the ground there is hardly a direction to turn to, so it counts as
    // facing.
    if (way.x * way.x + way.z * way.z <= 0.1f) return true;
    const Quaternion facing = LookAlong({way.x, 0, way.z});
    _actor.SetTransformRot(TurnTowards(_actor.TransformRot(), facing, Common::ACTOR_TRUN_SPEED * Clock::FrameTime()));
    return AngleBetween(_actor.TransformRot(), facing) < FacingIt;
}

bool BhAttack::Update()
{
    const auto presenter = _actor.CurrentPresenter();
    if (!presenter) return false;
    if (!IsAttacking()) {
        // Whatever it does next, it fires no more.
        if (!_actor.HasState(MapObjState::DEAD)) presenter->PlayIdle();
        return false;
    }
    const auto aim = FindAim();
    if (!aim) return true;
    const bool faces = TurnTo(aim->place);
    // The model is told on the 31st pass, when the count exceeds 30; the turning above goes on in
    // between.
    if (++_frameCount <= FRAMES_PER_CHECK) return true;
    _frameCount = 0;
    if (!faces)
        presenter->PlayMoving();
    else if (aim->target)
        presenter->PlayShooting(*aim->target);
    else
        presenter->PlayShooting(aim->place);
    return true;
}
