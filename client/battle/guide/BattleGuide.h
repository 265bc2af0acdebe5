#pragma once

#include "client/session/guide/GuideScene.h"
#include "engine/object/Component.h"

// Finds and selects on the battlefield what the tutorial is about.
class BattleGuide : public Component, public GuideScene {
public:
    Ref<ui::Container> MainPanel() override;
    std::optional<MapObjId> FindOwn(int32_t weaponType) override;
    std::optional<MapObjId> FindNearCapital(int32_t weaponType) override;
    std::optional<MapObjId> FindOther(int32_t weaponType) override;
    bool SeesCapital() override;
    bool IsCity(int32_t weaponType) override;
    std::optional<Vector2> PlaceOf(const MapObjId& id) override;
    void LookAt(const MapObjId& id) override;
    void Select(const MapObjId& id) override;
    bool IsSelected(const MapObjId& id) override;
    void Tap(const MapObjId& id) override;

protected:
    void OnCreate() override;
    void OnDestroy() override { Set(nullptr); }

private:
    // The first troop or building of a kind may start a step of the tutorial.
    void OnSelectionChange();
};
