#pragma once

#include "engine/model/Material.h"
#include "engine/object/Object.h"

#include <memory>

namespace engine {

class Mesh;
class CameraView;

// Shows something in the world. It shares its material with others until its own copy is asked for.
class Renderer : public Component {
public:
    bool enabled = true;

    const std::shared_ptr<Material>& GetSharedMaterial() const { return material; }
    void SetSharedMaterial(std::shared_ptr<Material> value);
    // A copy for this renderer alone, made when it is first asked for. Null when it has none.
    std::shared_ptr<Material> GetMaterial();

    // Hands over what to draw, each time a camera draws.
    virtual void Show(CameraView& view) = 0;

protected:
    void OnEnable() override;
    void OnDisable() override;

    std::shared_ptr<Material> material = Material::Usual();

private:
    friend class DetailLevels;
    friend class World;
    uint32_t place = 0;
    bool ownsMaterial = false;
    // By the levels of detail that it belongs to.
    bool left = false;
};

// A mesh at its object's place: made of shapes, as MakeShapes reads them, or while the client runs.
class MeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;

    void Show(CameraView& view) override;

private:
    friend struct MeshRendererClass;
};

}
