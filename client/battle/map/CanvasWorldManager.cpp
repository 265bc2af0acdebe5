/*
 * Paints the squares of a PlacementGrid onto a flat plane that follows the camera. OnCreate makes
 * the plane and its texture, Init picks the facility and fills at once, and Update repeats the
 * filling after each pause. WhyNot reads the same grid, so its answer is as old as the last
 * filling.
 */
#include "client/battle/map/CanvasWorldManager.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/core/loading/ResourceLoader.h"
#include "engine/Clock.h"
#include "engine/draw/Texture.h"
#include "engine/model/Mesh.h"
#include "engine/model/Renderer.h"

static constexpr int32_t CanvasPadding = 12; // blocks around the view
static constexpr float CanvasHeight = 0.6f;
// Seconds. Troops go on while the player looks.
static constexpr double Pause = 0.3;

void CanvasWorldManager::OnCreate()
{
    constexpr int32_t Squares = PlacementGrid::Squares;
    _tex = std::make_shared<Texture>(Squares, Squares);
    _tex->SetFilter(Texture::Filter::Sharp);
    _plane = Object::Make("plane", &Owner(), false);
    const auto shown = _plane->Add<MeshRenderer>();
    if (const auto look = ResourceLoader::GetSharedBattleAsset<Material>("placement.mat")) shown->material = look;
    shown->OwnMaterial()->SetMainTexture(_tex);
    shown->mesh = std::make_shared<Mesh>();
    const float side = PlacementGrid::Blocks * TerrainDatabase::BlockSide;
    // The mesh begins at its own corner, so the plane's position is that of the grid's first
    // block.
    shown->mesh->points = {{0, 0, 0}, {0, 0, side}, {side, 0, side}, {side, 0, 0}};
    shown->mesh->places = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
    shown->mesh->triangles = {0, 1, 2, 0, 2, 3};
}

void CanvasWorldManager::Init(int32_t facility, Ref<Object> model)
{
    _grid.SetFacility(facility);
    _tempModel = model;
    SetFacilityMesh();
}

void CanvasWorldManager::Update()
{
    if (Clock::Now() >= _next) SetFacilityMesh();
}

void CanvasWorldManager::SetFacilityMesh()
{
    // Set before the early return, so that a distant camera is looked at again after the pause and
    // not each frame.
    _next = Clock::Now() + Pause;
    const auto camera = TerrainCamera::Instance();
    const bool isNear = camera->LayerIndex() <= FarthestLayer;
    _plane->SetActive(isNear);
    if (_tempModel) _tempModel->SetActive(isNear);
    if (!isNear) return;
    // In the middle of what the camera sees.
    const auto view = camera->CalculateVisibleRectInBasicBlock(CanvasPadding);
    // Half of what is left over goes before the grid: from 10 to 50 with 20 blocks it begins at 10
    // + (40 - 20) / 2 = 20. A view smaller than the grid gives a negative half, which still
    // centres it.
    const int32_t column = view.minCol + (view.maxCol - view.minCol - PlacementGrid::Blocks) / 2;
    const int32_t row = view.minRow + (view.maxRow - view.minRow - PlacementGrid::Blocks) / 2;
    _grid.Fill(column, row);
    _plane->SetPosition({static_cast<float>(column) * TerrainDatabase::BlockSide, CanvasHeight,
                         static_cast<float>(row) * TerrainDatabase::BlockSide});
    SetTextureColor();
}

void CanvasWorldManager::SetTextureColor()
{
    static constexpr uint8_t Green[] = {60, 220, 90, 96}, Red[] = {230, 50, 40, 112};
    const auto pixels = _tex->GetBytes();
    size_t next = 0;
    // Runs from the last z down to match the mesh, whose texture rows go against z. Each square
    // takes four bytes.
    for (int32_t z = PlacementGrid::Squares - 1; z >= 0; z--)
        for (int32_t x = 0; x < PlacementGrid::Squares; x++, next += 4)
            std::copy_n(_grid.At(x, z) == PlacementGrid::Free ? Green : Red, 4, pixels.begin() + next);
    _tex->Changed();
}
