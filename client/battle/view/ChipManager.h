#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/battle/view/Chip.h"
#include "engine/space/Ray.h"

#include <array>
#include <vector>

namespace engine {
class Prefab;
}

// On the far zoom layers chips stand for the troops, which are too small there. Those that are near each other lie on
// one pile: a tap selects all its troops.
class ChipManager : public Component {
public:
    static Ref<ChipManager> Instance() { return _instance; }

    // The troops of the pile that the ray hits.
    std::vector<PickInfo> Pick(const Ray& ray) const;
    // Models are larger than life, the more so the farther the camera is.
    static Vector3 ModelScale();
    // Fits the object's model to the zoom.
    static void ProcessActorLOD(Actor& actor);

protected:
    void OnCreate() override;
    void Start() override;

private:
    struct LayerParam {
        float _chipScale, _chipThickness;
    };
    static const LayerParam& CurrentLayer();

    void ShowLayer(int32_t layer);
    void OnLayerChange(int32_t, int32_t to) { ShowLayer(to); }
    void RestoreModels();

    Routine RebuildPiles();
    void ValidateChips();
    void AddChips();
    Ref<Chip> CreateChip(Chip::Size size);
    void StackChip(const Ref<Chip>& chip);
    // Takes one pile out of those that are left.
    void FormPile(std::vector<Ref<Chip>>& rest);

    static Ref<ChipManager> _instance;

    Ref<Object> _chipRoot;
    std::array<std::shared_ptr<Prefab>, 3> _chipPrefabs;
    std::array<std::vector<Ref<Chip>>, 3> _chipPools;
    std::vector<Ref<Chip>> _chips;
    ChipMaterials _materials;
    // Counts on from one round to the next: piles of both lie on the map together.
    int32_t _lastPile = Chip::NoPile;
};
