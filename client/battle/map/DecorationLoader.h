#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "config/tables/map.h"

#include <map>
#include <vector>

// Places what decorates the map, as it comes into view and a few pieces each frame. Those that do something by
// themselves are there from the beginning.
class DecorationLoader : public Component {
public:
    void Update() override;

protected:
    void Start() override;

private:
    // Column and row of a part of the map.
    using Region = std::pair<int32_t, int32_t>;
    struct DecorationObj {
        Decoration decoration;
        Ref<Object> object;
    };

    void UpdateRegions(const TerrainCamera::Blocks& now);
    void CreateDecoObject(DecorationObj& deco);
    // None when the tables or the bundles don't know it.
    Ref<Object> LoadDecoFromPrefab(int32_t id);

    std::map<Region, std::vector<DecorationObj>> _decoRegions;
    // Hidden, to be used again.
    std::map<int32_t, std::vector<Ref<Object>>> _decoPools;
    // In regions.
    TerrainCamera::Blocks _view{0, -1, 0, -1};
    std::vector<DecorationObj*> _decosToLoad;
};
