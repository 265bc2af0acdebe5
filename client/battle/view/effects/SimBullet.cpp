/*
 * Flies a shell from start to target and leaves an impact effect there. Fly sets the course,
 * LateUpdate moves the shell by the time flown, and Land replaces it with the effect.
 */
#include "client/battle/view/effects/SimBullet.h"

#include "client/battle/view/effects/EffectAudio.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/maths/Random.h"
#include "engine/sound/AudioClip.h"

COMPONENT(SimBullet, _heightRate, _speed, _groundHit, _groundMiss, _seaHit, _seaMiss, _groundLight);

void SimBullet::Fly(Vector3 start, Vector3 target, bool targetInSea)
{
    _startPos = start;
    _targetPos = target;
    _targetInSea = targetInSea;
    _flyTime = 0;
    _flies = true;
    Owner().SetPosition(start);
}

void SimBullet::LateUpdate()
{
    if (!_flies) return;
    _flyTime += Clock::FrameTime();
    const float distance = glm::distance(_startPos, _targetPos), flown = _flyTime * _speed;
    // This also catches a distance of 0, by which the next line would divide.
    if (flown >= distance) return Land();
    const float share = flown / distance;
    Vector3 place = glm::mix(_startPos, _targetPos, share);
    // The parabola peaks halfway: over 100 units with a rate of 0.15 it reaches 15. The heights of
    // start and target don't count here.
    place.y = 4 * _heightRate * distance * share * (1 - share);
    Owner().SetPosition(place);
    if (_groundLight) _groundLight->SetPosition({place.x, 0, place.z});
}

void SimBullet::Land()
{
    Owner().Destroy();
    const auto &hit = _targetInSea ? _seaHit : _groundHit, &miss = _targetInSea ? _seaMiss : _groundMiss;
    const auto& effect = miss && RandomShare() > 0.5f ? miss : hit;
    if (!effect) return;
    const Ref<Object> impact = effect->Make();
    impact->SetPosition(_targetPos);
    // Without a clip EffectAudio::Start stays silent.
    if (const auto audio = impact->Get<EffectAudio>()) audio->clip = nullptr;
}
