#include "client/battle/view/Presenter.h"

#include "client/battle/objects/ActorManager.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/sound/AudioClip.h"

COMPONENT(Presenter, _trails, _movingSound, _dyingSound, _shooting, _shootingUp, _trajectoryRoot, _corpse,
          _circleRenderer, _isBuilding);

static constexpr ShootingStyle Style{};

Presenter::Presenter() : BasePresenter(Style)
{
    _isBuilding = true;
}

static const char* AssetOf(StateModelType type)
{
    static constexpr const char* assets[] = {"",         "Ruins",      "Ruins_s", "Ruins_NPC_qiji",
                                             "Building", "Building02", "Pacify"};
    return assets[static_cast<int>(type)];
}

void Presenter::SetModel(StateModelType type)
{
    if (type == _stateModelType) return;
    ModelPools& pools = ActorManager::Instance()->Models();
    if (_stateModel) pools.RecycleStateModel(AssetOf(_stateModelType), _stateModel);
    _stateModelType = type;
    _stateModel = nullptr;
    if (type != StateModelType::Normal) {
        const std::string asset = AssetOf(type);
        _stateModel = pools.AllocateStateModel(asset, "Troops_Share", asset + ".prefab");
    }
    if (_stateModel) {
        _stateModel->SetParent(&Owner());
        _stateModel->SetLocalPosition(Vector3(0));
        _stateModel->SetLocalRotation(NoRotation);
        _stateModel->SetLocalScale(Vector3(1));
    }
    UpdateRenderers();
}

void Presenter::SetIconScale(float scale)
{
    if (const Ref<Object> icon = Owner().Find("icon")) icon->SetLocalScale({scale, scale, 1});
}

void Presenter::Reset()
{
    SetModel(StateModelType::Normal);
    BasePresenter::Reset();
}

void Presenter::UpdateRenderers()
{
    BasePresenter::UpdateRenderers();
    if (!_stateModel) return;
    _stateModel->SetActive(IsShown());
    // The ring still tells whose it is.
    if (IsShown()) ShowOwnParts(false);
    if (_circleRenderer) _circleRenderer->enabled = IsShown();
}
