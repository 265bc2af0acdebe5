#pragma once

#include "engine/model/Material.h"
#include "engine/object/Object.h"

#include <memory>

namespace engine {

class Mesh;
class CameraView;

// Shows something in the world. A missing look is none: nothing is shown.
class Renderer : public Component {
public:
    bool enabled = true;
    // All that have the same are drawn together, and change together.
    std::shared_ptr<Material> material = Material::Usual();
    // A copy for this renderer alone, made when it is first asked for. Null when it has none.
    const std::shared_ptr<Material>& OwnMaterial();

    // Hands over what to draw, each time a camera draws.
    virtual void Show(CameraView& view) = 0;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class DetailLevels;
    friend class World;
    uint32_t place = 0;
    // By the levels of detail that it belongs to.
    bool left = false;
};

// A mesh at its object's place: made of shapes, as MakeShapes reads them, or while the client runs.
class MeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;

    void Show(CameraView& view) override;
};

}
