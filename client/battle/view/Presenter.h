#pragma once

#include "client/battle/view/BasePresenter.h"

// What stands in the place of a building that isn't whole.
enum class StateModelType { Normal, Ruin, SubBuildRuin, RuinMiracle, Construction, ConstructionBig, Pacify };

// Cities, buildings and turrets.
class Presenter : public BasePresenter {
public:
    Presenter();

    void SetModel(StateModelType type);
    // Of the icon by which a city is known from afar.
    void SetIconScale(float scale);

    void Reset() override;

protected:
    void UpdateRenderers() override;

private:
    StateModelType _stateModelType = StateModelType::Normal;
    Ref<Object> _stateModel;
};
