#include "engine/model/Renderer.h"

#include "engine/assets/AssetField.h"
#include "engine/model/CameraView.h"
#include "engine/model/Mesh.h"
#include "engine/model/Shapes.h"
#include "engine/model/World.h"

#include <algorithm>
#include <cmath>

namespace engine {

// Wrong shapes don't show; the rest of the model does.
bool ReadValue(std::string_view text, Object&, std::shared_ptr<Mesh>& value)
{
    try {
        value = MakeShapes(text);
    } catch (const std::runtime_error& error) {
        Log::Once(LogLevel::Error, error.what());
    }
    return true;
}

static const int registeredMeshRenderer = ComponentClass::Of<MeshRenderer>().Register(
    "MeshRenderer", {Field::Of<&MeshRenderer::mesh>("lines"), Field::Of<&MeshRenderer::material>("material"),
                     Field::Of<&MeshRenderer::enabled>("enabled")});

const std::shared_ptr<Material>& Renderer::OwnMaterial()
{
    if (material && material->owner != GetLife()) {
        material = std::make_shared<Material>(*material);
        material->owner = GetLife();
    }
    return material;
}

// A copied object shares the material of the original from now on, which may have been the original's own.
void Renderer::OnCreate()
{
    if (material) material->owner = {};
}

void Renderer::OnEnable()
{
    World::Add(*this);
}
void Renderer::OnDisable()
{
    World::Remove(*this);
}

void MeshRenderer::Show(CameraView& view)
{
    if (!mesh || !material || mesh->triangles.empty()) return;
    const Object& object = Owner();
    const Matrix& place = object.World();
    const Mesh::Ball& ball = mesh->GetBall();
    const Vector3 centre(place * Vector4(ball.centre, 1));
    const float scale =
        std::sqrt(std::max({glm::dot(place[0], place[0]), glm::dot(place[1], place[1]), glm::dot(place[2], place[2])}));
    if (!view.Sees(centre, ball.radius * scale)) return;
    const Copy copy(place);
    view.Add(*mesh, *material, {&copy, 1}, centre);
}

}
