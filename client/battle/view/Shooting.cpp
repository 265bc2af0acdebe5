/*
 * Runs one attack routine at a time, against a place or an actor. At picks the weapon and begins
 * Bombard or Pursue, which turn the guns and ask Shoot for volleys for as long as the presenter is
 * shooting. A volley is a routine of its own beside that loop, and Fire makes its muzzle fire and
 * bullets.
 */
#include "client/battle/view/Shooting.h"

#include "client/battle/objects/Actor.h"
#include "client/battle/objects/behaviours/Turning.h"
#include "client/battle/view/BasePresenter.h"
#include "client/battle/view/PresenterPerfomanceHelper.h"
#include "engine/Clock.h"
#include "engine/assets/Prefab.h"
#include "engine/maths/Random.h"

constexpr float HighTarget = 10;

void Shooting::At(Vector3 place)
{
    // While an actor is the target this is false, so a shot at the ground beneath it begins anew.
    // With sameAim 10, a place 9 units off leaves the attack running, and one 10 off does not.
    const bool same = !_currentTarget && glm::distance(place, _curTargetLogicPos) < _style.sameAim;
    if (same && _attack.IsRunning()) return;
    _currentTarget = {};
    _curTargetLogicPos = place;
    Begin(Bombard(ChooseWeapon(place), place));
}

void Shooting::At(Actor& target)
{
    if (_currentTarget == Ref<Actor>(&target) && _attack.IsRunning()) return;
    _currentTarget = &target;
    _curTargetLogicPos = target.TransformPos();
    Begin(Pursue(ChooseWeapon(_curTargetLogicPos), _currentTarget));
}

void Shooting::Begin(Routine next)
{
    // The old loop ends before the next begins, or both would fire. A volley under way is not held
    // by _attack.
    _attack.Stop();
    _attack = _presenter.StartRoutine(std::move(next));
}

Routine Shooting::Bombard(Ref<ShootingParams> weapon, Vector3 place)
{
    if (!weapon || !weapon->_shooting) co_return;
    co_await TurnGuns(weapon, place);
    co_await Seconds(Hesitation());
    while (_presenter.IsShooting())
        co_await Seconds(Shoot(weapon, place));
}

// It keeps the height at which it first was.
Routine Shooting::Pursue(Ref<ShootingParams> weapon, Ref<Actor> target)
{
    if (!weapon || !weapon->_shooting) co_return;
    const float height = target->TransformPos().y;
    co_await Seconds(Hesitation());
    // The target is checked in each round, as it may be gone after the wait.
    while (_presenter.IsShooting() && target) {
        const Vector3 place{target->TransformPos().x, height, target->TransformPos().z};
        // Bombard turns once, but this target moves, so the guns turn before each volley. That
        // adds about a second: with a _loopTime of 3 the volleys come some four seconds apart.
        co_await TurnGuns(weapon, place);
        co_await Seconds(Shoot(weapon, place));
    }
}

// Whoever begins together does not fire together.
double Shooting::Hesitation()
{
    return RandomShare();
}

// Gives the seconds until the next volley: none while the place is out of reach.
double Shooting::Shoot(const Ref<ShootingParams>& weapon, Vector3 place)
{
    if (!_presenter.CanHit(*weapon, place)) return 0;
    // A volley that CanShoot refuses is left out, not put off: the wait is the same either way.
    if (_presenter.IsShooting() && PresenterPerfomanceHelper::CanShoot())
        _presenter.StartRoutine(Volley(weapon, place));
    return weapon->_shooting->_loopTime;
}

Ref<ShootingParams> Shooting::ChooseWeapon(Vector3 place) const
{
    // A target at 25 seen from a height of 20 is only 5 above and gets the common weapon; with
    // fromGround it counts as 25 and gets _shootingUp, if the model has one.
    const float own = _style.fromGround ? 0 : _presenter.Owner().Position().y;
    const bool high = place.y - own > HighTarget;
    return high && _presenter._shootingUp ? _presenter._shootingUp : _presenter._shooting;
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
    const Ref<Object> barrel = _presenter._trajectoryRoot;
    if (!barrel && weapon->_cannons.empty() && !_style.swings) co_return;
    const Ref<Object> muzzle = weapon->_muzzles.empty() ? barrel : weapon->_muzzles.front();
    Vector3 shot = Normalized(Aim(*weapon, muzzle ? muzzle->Position() : _presenter.Owner().Position(), place).speed);
    // Only the barrel is held up by this. With lowestBarrel at -0.17 a shot that slopes by -0.5
    // turns it to -0.17, while Fire reckons the bullet's way without the limit.
    shot.y = std::max(shot.y, _style.lowestBarrel);
    for (float time = 0; time < 1 && _presenter.IsShooting();) {
        time += Clock::FrameTime();
        // Each frame blends from the present rotation, not from the first, so at 0.5 half of what
        // is still left is covered. Cannons turn level only: the height is taken out of their way.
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
    _presenter.PlayShootClip();
    if (!_style.soundAtMuzzle) _presenter.PlaySound(weapon->_shooting->_audioClip);
    co_await Seconds(weapon->_shooting->_muzzleDelay);
    if (_style.soundAtMuzzle) _presenter.PlaySound(weapon->_shooting->_audioClip);
    // With a _repeat of 3 and an interval of 0.2 the shots leave at 0, 0.2 and 0.4 seconds after
    // the delay. The rest are dropped once the presenter stops shooting.
    for (int32_t shot = 0; shot < weapon->_shooting->_repeat && _presenter.IsShooting(); shot++) {
        Fire(*weapon, place);
        co_await Seconds(weapon->_shooting->_repeatInterval);
    }
}

void Shooting::Fire(const ShootingParams& weapon, Vector3 place)
{
    const size_t guns = weapon._muzzles.size();
    // Of 4 muzzles a share of 0.6 gives 2, and the loop runs for that one alone. Without muzzles
    // both ends are 0 and nothing fires.
    const size_t first = _style.oneMuzzle ? size_t(RandomShare() * float(guns)) : 0;
    for (size_t i = first; i < (_style.oneMuzzle ? std::min(first + 1, guns) : guns); i++) {
        const Ref<Object>& muzzle = weapon._muzzles[i];
        if (!muzzle || !muzzle->IsActive()) continue;
        const Trajectory way = Aim(weapon, muzzle->Position(), place);
        if (weapon._shooting->_muzzleFire)
            weapon._shooting->_muzzleFire->Make(muzzle)->SetRotation(LookAlong(way.speed));
        if (!weapon._shooting->_bullet) continue;
        if (const auto bullet = weapon._shooting->_bullet->Make()->Get<Bullet>()) bullet->Fly(muzzle->Position(), way);
    }
}
