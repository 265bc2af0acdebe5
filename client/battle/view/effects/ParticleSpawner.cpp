/*
 * Waits for the delay, then makes a scaled copy of the seed under its owner at every interval.
 * Without a seed the routine isn't started.
 */
#include "client/battle/view/effects/ParticleSpawner.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"

COMPONENT(ParticleSpawner, _seed, _delay, _interval, scale);

void ParticleSpawner::Start()
{
    if (_seed) StartRoutine(Spawn());
}

Routine ParticleSpawner::Spawn()
{
    if (_delay > 0) co_await Seconds(_delay);
    while (true) {
        const Ref<Object> effect = _seed->Make(&Owner());
        effect->SetLocalScale(effect->LocalScale() * scale);
        co_await Seconds(_interval);
    }
}
