#pragma once

#include "client/battle/map/PlacementGrid.h"
#include "engine/object/Object.h"

#include <memory>

namespace engine {
class Texture;
}

// Lies on the ground while the player looks for a place for a facility: green where it may stand, red where not.
class CanvasWorldManager : public Component {
public:
    // From where it can still be seen.
    static constexpr int32_t FarthestLayer = 1;

    // For a kind of facility. Its model is hidden together with the canvas, which is there from near alone.
    void Init(int32_t facility, Ref<Object> model);

    // Why the facility can't stand with its middle there.
    PlacementGrid::Reason WhyNot(const Vector2D& middle) const { return _grid.WhyNot(middle); }

    void Update() override;

protected:
    void OnCreate() override;

private:
    void SetFacilityMesh();
    void SetTextureColor();

    PlacementGrid _grid;
    Ref<Object> _tempModel, _plane;
    std::shared_ptr<Texture> _tex;
    double _next = 0;
};
