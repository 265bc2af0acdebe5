/*
 * Works out how a shell gets from gun to target, flies it there and leaves an effect where it
 * ends. Find and Drop turn two places into a start velocity, a gravity and a flight time; Fly
 * takes these over and adds scatter. From then on LateUpdate computes the place from the time
 * flown, not from the last place, until Land sets the effect and destroys the object.
 */
#include "client/battle/view/Bullet.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/ui/AudioManager.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/maths/Random.h"
#include "engine/model/ParticleSystem.h"
#include "engine/sound/AudioClip.h"

#include <cmath>

COMPONENT(Bullet, _accuracy, _isMissile, _posY, _timeToShow, _groundLight, _audioFly, _groundHit, _groundMiss, _seaHit,
          _seaMiss);

// Of a whistle that is heard after the impact.
constexpr float Echo = 2;
constexpr float LightHeight = 0.3f;

static Trajectory Straight(Vector3 way, float speed)
{
    // The lower bound keeps the division below from failing when start and target coincide.
    const float time = std::max(glm::length(way) / speed, 0.001f);
    return {way / time, 0, time};
}

Trajectory Trajectory::Find(Vector3 from, Vector3 to, float speed, float gravity)
{
    // It grows from here; from nothing it never would.
    speed = std::max(speed, 1.0f);
    const Vector3 way = to - from;
    const float distance = glm::length(Vector2(way.x, way.z));
    const float fall = -gravity;
    if (fall < 2 || distance < 0.01f) return Straight(way, speed);
    // A target so high above can't be reached in an arc.
    auto reach = [&] { return speed * std::sqrt(speed * speed - 2 * fall * way.y) / fall; };
    if (!(speed * speed > 2 * fall * way.y)) return Straight(way, speed);
    // Reach grows with the speed, so this ends. With a fall of 10, a level target 100 away and a
    // speed of 20, reach is 40; five steps bring the speed to about 32.2 and the reach to about
    // 104.
    while (distance > reach())
        speed *= 1.1f;

    // Both arcs that lead there: near targets get the flat one, far ones the high one.
    const float drop = fall * distance * distance / (2 * speed * speed);
    // From the quadratic equation for the slope of the launch. At the very limit of reach rounding
    // can make the term slightly negative, hence the 0.
    const float root = std::sqrt(std::max(distance * distance - 4 * drop * (drop + way.y), 0.0f));
    const float steepness = (distance < reach() / 2 ? distance - root : distance + root) / (2 * drop);
    const Vector3 launch = speed * glm::normalize(Vector3(way.x, distance * steepness, way.z));
    return {launch, gravity, distance / glm::length(Vector2(launch.x, launch.z))};
}

Trajectory Trajectory::Drop(Vector3 from, Vector3 to, float gravity)
{
    // From height = g * t * t / 2: a drop of 20 at gravity -10 takes 2 seconds. The 0.5 keeps the
    // time above zero when the target is level with the start or higher.
    const float time = std::sqrt(2 * std::max(from.y - to.y, 0.5f) / std::max(-gravity, 1.0f));
    return {Vector3(to.x - from.x, 0, to.z - from.z) / time, gravity, time};
}

void Bullet::Fly(Vector3 start, const Trajectory& trajectory)
{
    // What leaves a gun under water comes out of it.
    _startLogicPos = {start.x, std::abs(start.y), start.z};
    _way = trajectory;
    if (!_isMissile) {
        const float angle = 2 * 3.14159f * RandomShare();
        // The root spreads the shots evenly over a disc; without it they would crowd at its
        // centre. At a speed of 100 and an accuracy of 0.7 the push is at most 30. It is
        // horizontal, so the time of flight still fits.
        const float scatter = std::sqrt(RandomShare()) * glm::length(_way.speed) * (1 - _accuracy);
        _way.speed += Vector3(std::cos(angle), 0, std::sin(angle)) * scatter;
    }
    Owner().SetPosition(start);
    Owner().SetRotation(LookAlong(_way.speed));
    if (_timeToShow > 0) ShowShell(false);
    // The clip starts late enough to end Echo seconds after the impact: a flight of 5 seconds and
    // a clip of 4 give a wait of 3.
    const float silence = _audioFly ? _way.lifeTime + Echo - _audioFly->GetLength() : 0;
    if (silence > 0)
        After(silence,
              [this] { AudioManager::Instance()->PlayEffect(_audioFly, Owner(), AudioManager::LoopType::Once, true); });
}

void Bullet::ShowShell(bool show)
{
    _isShown = show;
    for (const auto& renderer : Owner().GetAllBelow<Renderer>(true))
        renderer->enabled = show;
    // It leaves no trail while it is hidden.
    if (const auto trail = Owner().GetBelow<ParticleSystem>()) show ? trail->Play() : trail->Stop();
}

void Bullet::LateUpdate()
{
    _flyTime += Clock::FrameTime();
    if (!_isShown && _flyTime > _timeToShow) ShowShell(true);
    Vector3 place = _startLogicPos + _way.At(_flyTime);
    // Tested before _posY replaces the height: at the default -1.6 a missile with gravity would
    // otherwise land in its first frame.
    const bool hasFallen = _way.gravity != 0 && place.y < 0;
    if (_isMissile) place.y = _posY;
    if (hasFallen || _flyTime > _way.lifeTime) return Land(place);
    Owner().SetPosition(place);
    // The velocity at this moment, so the nose sinks along the arc.
    if (_way.gravity != 0) Owner().SetRotation(LookAlong(_way.speed + Vector3(0, _way.gravity * _flyTime, 0)));
    if (!_groundLight) return;
    _groundLight->SetPosition({place.x, LightHeight, place.z});
    _groundLight->SetRotation(NoRotation);
}

void Bullet::Land(Vector3 place)
{
    const bool missed = _isMissile || RandomShare() > 0.5f;
    const bool sea = TerrainDatabase::IsSea(place);
    const auto& miss = sea ? _seaMiss : _groundMiss;
    const bool showsMiss = missed && miss && !(sea && TerrainDatabase::IsBridge(place));
    // The last step can end below the surface, which would bury the effect.
    place.y = std::max(place.y, 0.0f);
    PlaceEffect(showsMiss ? miss : sea ? _seaHit : _groundHit, place);
    Owner().Destroy();
}
