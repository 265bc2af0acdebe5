#pragma once

#include "client/battle/view/BasePresenter.h"

// What stands in the place of a building that isn't whole.
enum class StateModelType { Normal, Ruin, SubBuildRuin, RuinMiracle, Construction, ConstructionBig, Pacify };

// Cities, buildings and turrets.
class Presenter : public BasePresenter {
public:
    Presenter();

    void SetModel(StateModelType type);

    // A dome, with the seconds for which nobody may attack the city and when the server told so; from afar a sign of
    // its own.
    void ShowGodEffect(bool show, bool showEffect, int64_t lifetime, double lastUpdateTime);
    // It has given up: a white flag at its icon, and one on its ground.
    void ShowSurrenderEffect(bool showIcon, bool showEffect);
    // What there is to do at it.
    void ShowLevelUp(bool show);
    void ShowRepair(bool show);
    void ShowBusinessNew(bool show);

    // From afar, in place of the icon that all cities have: the logo of that name, or else the one that the city's
    // owner has chosen.
    void ShowCityLogo(bool showLogo, int32_t iconId, Colour color, const std::string& iconName);
    // Of all that stands for it from afar.
    void SetIconScale(float scale);

    void Reset() override;

protected:
    void OnCreate() override;
    void UpdateRenderers() override;

private:
    // Kept below the model once it was shown. None when there is no such asset.
    Ref<Object> ShowMark(const char* name, const char* asset, Vector3 place, bool show);
    Ref<Object> AddSign(const std::string& name, Vector3 place);
    void LoadLogo(const std::string& name, int32_t iconId, Colour color);
    void ShowSign();
    Routine BlinkGodEffect();

    StateModelType _stateModelType = StateModelType::Normal;
    Ref<Object> _stateModel;
    Ref<Object> _icon, _iconGod, _iconLogo, _godEffect, _surrenderEffect, _iconSurrender;
    Routine _blinking;
    bool _showsLogo = false, _showsGod = false;
};
