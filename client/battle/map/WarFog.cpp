/*
 * Covers the map with one flat dark quad that is clear where squares are set. Show paints a pixel
 * per square and stretches the quad far beyond them, while the camera's layer decides how dark the
 * cover is. Both paths work on the plane that OnCreate makes: without it Show returns at once, and
 * the layer event is not hooked up.
 */
#include "client/battle/map/WarFog.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/core/ResourceLoader.h"
#include "engine/assets/Prefab.h"
#include "engine/draw/Texture.h"
#include "engine/model/Mesh.h"
#include "engine/model/Renderer.h"
#include "engine/object/Tween.h"

constexpr float Height = 1;
constexpr float Shore = 4000; // beyond what is seen

void WarFog::OnCreate()
{
    const auto prefab = ResourceLoader::LoadFromKernelBundle<Prefab>("Terrain", "warFog.prefab");
    plane = prefab ? prefab->Make(&Owner())->Get<MeshRenderer>() : Ref<MeshRenderer>();
    if (!plane) return;
    plane->mesh = std::make_shared<Mesh>();
    plane->mesh->triangles = {0, 1, 2, 0, 2, 3};
    plane->enabled = false;
    const auto camera = TerrainCamera::Instance();
    if (!camera) return;
    camera->OnLayerChange.Add(this, &WarFog::OnLayerChange);
    // The event tells of changes, so the present layer is applied by hand.
    OnLayerChange(0, camera->LayerIndex());
}

void WarFog::OnLayerChange(int32_t, int32_t to)
{
    const float wanted = to == 1 || to == 2 ? 0.33f : 0;
    // Starts from the darkness reached so far, so a layer change in mid-fade goes on without a
    // jump.
    Tween::Run(this, "darkness", darkness, wanted, 0.2f, [this](float value) { SetDarkness(value); });
}

void WarFog::SetDarkness(float value)
{
    darkness = value;
    plane->enabled = darkness > 0;
    plane->OwnMaterial()->SetMainColour({0, 0, 0, darkness});
}

void WarFog::Show(Vector2 corner, float squareSide, int32_t columns, const std::vector<uint8_t>& squares)
{
    if (!plane || (corner == shownCorner && squares == shownSquares)) return;
    shownCorner = corner;
    shownSquares = squares;

    // With a dark frame, which goes on to all sides.
    const int32_t rows = static_cast<int32_t>(squares.size()) / std::max(columns, 1);
    // 3 columns and 2 rows make a picture of 5 by 4, with square 0, 0 in pixel 1, 1.
    const int32_t width = columns + 2, height = rows + 2;
    if (!picture || picture->GetWidth() != width || picture->GetHeight() != height) {
        picture = std::make_shared<Texture>(width, height);
        plane->OwnMaterial()->SetMainTexture(picture);
    }
    picture->Fill(Colour());
    for (int32_t row = 0; row < rows; row++)
        for (int32_t column = 0; column < columns; column++)
            if (squares[static_cast<size_t>(row) * columns + column])
                picture->SetPixel(column + 1, row + 1, {1, 1, 1, 0});

    const Vector2 from = corner - squareSide, size = Vector2(width, height) * squareSide;
    const Vector2 low = from - Shore, high = from + size + Shore;
    Mesh& mesh = *plane->mesh;
    mesh.points = {{low.x, Height, low.y}, {low.x, Height, high.y}, {high.x, Height, high.y}, {high.x, Height, low.y}};
    // The picture spans 0 to 1 between from and from + size, and the far corners lie well outside:
    // with from.x 90 and size.x 50, low.x is -3910 and gets -80. The second coordinate runs
    // against z, so row 0 lies near 1.
    mesh.places.clear();
    for (const Vector3& point : mesh.points)
        mesh.places.emplace_back((point.x - from.x) / size.x, 1 - (point.z - from.y) / size.y);
    mesh.Changed();
}
