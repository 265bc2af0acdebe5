#pragma once

#include "engine/model/Renderer.h"

#include <vector>

namespace engine {

class CameraView;

// Shows one of several looks of a thing, the plainer the smaller it is on the screen. A renderer may belong to more
// levels than one.
class DetailLevels : public Component {
public:
    // The objects whose renderers make up the levels, the finest first, and down to which part of the screen's height
    // each is shown. Below the last nothing is.
    std::vector<Ref<Object>> levels;
    std::vector<float> heights;

    // -1 lets the size decide again.
    void Force(int level) { forced = level; }
    int GetForced() const { return forced; }

    size_t GetCount() const { return heights.size(); }
    // In place of those that belonged to the level.
    void SetRenderers(size_t level, std::vector<Ref<Renderer>> renderers);
    const std::vector<Ref<Renderer>>& GetRenderers(size_t level);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class World;
    void Choose(const CameraView& view);
    void ShowLevel(int level);
    void Find();

    std::vector<std::vector<Ref<Renderer>>> renderers;
    // Around all of it, from its object's place.
    float radius = 0;
    int forced = -1, shown = -2;
    uint32_t place = 0;
};

}
