/*
 * Names the fields of a weapon for its assets and checks them when the model is created. Gaps are
 * logged, not filled, so those who use a weapon still have to test for them.
 */
#include "client/battle/view/ShootingParams.h"

#include "engine/Log.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"

#include <fmt/format.h>

COMPONENT(PresenterShootingParams, _muzzleFire, _bullet, _audioClip, _muzzleDelay, _repeatInterval, _loopTime, _repeat,
          _speed, _halfGravity);
COMPONENT(ShootingParams, _cannons, _muzzles, _shooting, _isBomb);

// Such a model is shown, but its weapon is not seen to fire.
void ShootingParams::OnCreate()
{
    // Without muzzles nothing can fire, so a missing _shooting is not reported either.
    if (_muzzles.empty()) return;
    const std::string& name = Owner().Name();
    for (size_t i = 0; i < _muzzles.size(); i++)
        if (!_muzzles[i])
            Log::Once(LogLevel::Error, fmt::format("shooting muzzle[{}] is null,troopName is {}", i, name));
    if (!_shooting)
        Log::Once(LogLevel::Error, fmt::format("shooting presenterShootingParams is null,troopName is {}", name));
}
