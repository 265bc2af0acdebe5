#include "client/battle/view/Shooting.h"

#include "client/battle/objects/Actor.h"
#include "client/battle/objects/behaviours/Turning.h"
#include "client/battle/view/BasePresenter.h"
#include "client/battle/view/PresenterPerfomanceHelper.h"
#include "client/battle/view/PresenterTools.h"
#include "engine/Clock.h"
#include "engine/assets/Prefab.h"

constexpr float HighTarget = 10;

void Shooting::At(Vector3 place)
{
    const bool same = !_currentTarget && glm::distance(place, _curTargetLogicPos) < style.sameAim;
    if (same && attack.IsRunning()) return;
    Begin({}, place);
}

void Shooting::At(Actor& target)
{
    if (_currentTarget == Ref<Actor>(&target) && attack.IsRunning()) return;
    Begin(&target, target.TransformPos());
}

Vector3 Shooting::Target() const
{
    return _currentTarget ? _currentTarget->TransformPos() : _curTargetLogicPos;
}

void Shooting::Begin(Ref<Actor> target, Vector3 place)
{
    attack.Stop();
    _currentTarget = target;
    _curTargetLogicPos = place;
    attack = presenter.StartRoutine(Attack(bool(target), target, place));
}

Routine Shooting::Attack(bool follows, Ref<Actor> target, Vector3 place)
{
    const Ref<ShootingParams> weapon = ChooseWeapon(place);
    if (!weapon || !weapon->_shooting) co_return;
    if (!follows) co_await TurnGuns(weapon, place);
    // Whoever begins together does not fire together.
    co_await Seconds(PresenterTools::Random());
    while (presenter.IsShooting() && (target || !follows)) {
        if (target) {
            place = {target->TransformPos().x, place.y, target->TransformPos().z};
            co_await TurnGuns(weapon, place);
        }
        if (!presenter.CanHit(*weapon, place)) {
            co_await NextFrame();
            continue;
        }
        if (presenter.IsShooting() && PresenterPerfomanceHelper::CanShoot())
            presenter.StartRoutine(Volley(weapon, place));
        co_await Seconds(weapon->_shooting->_loopTime);
    }
}

Ref<ShootingParams> Shooting::ChooseWeapon(Vector3 place) const
{
    const float own = style.fromGround ? 0 : presenter.Owner().Position().y;
    const bool high = place.y - own > HighTarget;
    return high && presenter._shootingUp ? presenter._shootingUp : presenter._shooting;
}

static Trajectory Aim(const ShootingParams& weapon, Vector3 from, Vector3 place)
{
    const PresenterShootingParams& shooting = *weapon._shooting;
    return weapon._isBomb ? Trajectory::Drop(from, place, shooting._halfGravity)
                          : Trajectory::Find(from, place, shooting._speed, shooting._halfGravity);
}

// Within a second. Where the model has no such parts it goes on at once.
Routine Shooting::TurnGuns(Ref<ShootingParams> weapon, Vector3 place)
{
    const Ref<Object> barrel = presenter._trajectoryRoot;
    if (!barrel && weapon->_cannons.empty()) co_return;
    const Ref<Object> muzzle = weapon->_muzzles.empty() ? barrel : weapon->_muzzles.front();
    Vector3 shot = Normalized(Aim(*weapon, muzzle ? muzzle->Position() : presenter.Owner().Position(), place).speed);
    shot.y = std::max(shot.y, style.lowestBarrel);
    for (float time = 0; time < 1 && presenter.IsShooting();) {
        time += Clock::FrameTime();
        for (const auto& cannon : weapon->_cannons) {
            const Vector3 way = place - cannon->Position();
            cannon->SetRotation(Blend(cannon->Rotation(), LookAlong({way.x, 0, way.z}), time));
        }
        if (barrel) barrel->SetRotation(Blend(barrel->Rotation(), LookAlong(shot), time));
        co_await NextFrame();
    }
}

Routine Shooting::Volley(Ref<ShootingParams> weapon, Vector3 place)
{
    presenter.PlayShootClip();
    if (!style.soundAtMuzzle) presenter.PlaySound(weapon->_shooting->_audioClip);
    co_await Seconds(weapon->_shooting->_muzzleDelay);
    if (style.soundAtMuzzle) presenter.PlaySound(weapon->_shooting->_audioClip);
    for (int32_t shot = 0; shot < weapon->_shooting->_repeat && presenter.IsShooting(); shot++) {
        Fire(*weapon, place);
        co_await Seconds(weapon->_shooting->_repeatInterval);
    }
}

void Shooting::Fire(const ShootingParams& weapon, Vector3 place)
{
    const size_t guns = weapon._muzzles.size();
    const size_t first = style.oneMuzzle ? size_t(PresenterTools::Random() * float(guns)) : 0;
    for (size_t i = first; i < (style.oneMuzzle ? std::min(first + 1, guns) : guns); i++) {
        const Ref<Object>& muzzle = weapon._muzzles[i];
        if (!muzzle || !muzzle->IsActive()) continue;
        const Trajectory way = Aim(weapon, muzzle->Position(), place);
        if (weapon._shooting->_muzzleFire)
            weapon._shooting->_muzzleFire->Make(muzzle)->SetRotation(LookAlong(way.speed));
        if (!weapon._shooting->_bullet) continue;
        if (const auto bullet = weapon._shooting->_bullet->Make()->Get<Bullet>()) bullet->Fly(muzzle->Position(), way);
    }
}
