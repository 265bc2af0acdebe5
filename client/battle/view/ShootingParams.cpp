#include "client/battle/view/ShootingParams.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"

COMPONENT(PresenterShootingParams, _muzzleFire, _bullet, _audioClip, _muzzleDelay, _repeatInterval, _loopTime, _repeat,
          _speed, _halfGravity);
COMPONENT(ShootingParams, _cannons, _muzzles, _shooting, _isBomb);
