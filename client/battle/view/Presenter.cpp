#include "client/battle/view/Presenter.h"

#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"

COMPONENT(Presenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _trajectoryRoot, _corpse,
          _circleRenderer);

static constexpr ShootingStyle Style{};

Presenter::Presenter() : BasePresenter(Style, true) {}
