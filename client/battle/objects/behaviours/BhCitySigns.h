#pragma once

#include "client/battle/objects/Actor.h"
#include "client/session/battlefield/MapSwitch.h"

class PanelCenterCityLevel;
class PanelSceneListIcon;

// What stands over a city, or another centre: its level, its goods, its emblem, and whether the player can reach it.
class BhCitySigns : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    // The signs of what grows there.
    static inline MapSwitch& ShowResGrow = MapSwitches::ResGrow;

    void Begin() override { ShowSigns(); }
    void HandleOnChanged() override { ShowSigns(); }
    void HandleOnDiplomacyChange() override { ShowSigns(); }
    void HandleOnVisible(bool) override { ShowSigns(); }
    void OnLayerChange(int32_t, int32_t) override { ShowSigns(); }
    void OnModelChanged() override { ShowSigns(); }
    void HandleOnDie() override;

private:
    void ShowSigns();
    void UpdateCenterBuildingLevel();
    void CheckResourceGrow();
    void CheckCityConnect();
    void MarkModel() const;

    // Cities have special goods. All else grows what its land gives.
    bool IsOnCityLand() const;
    std::vector<std::string> GetGoodsIcons() const;

    Ref<PanelCenterCityLevel> _panelSceneCityLevel;
    Ref<PanelSceneListIcon> _panelSceneListIcon, _panelSceneCityConnected;
};
