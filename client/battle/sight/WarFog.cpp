/*
 * Paints one pixel of shade for each map square and hands the picture to the world's surroundings,
 * which also hold its corner, size and darkness. The camera's layer decides how dark the shade is,
 * and Show does no work while that darkness is 0. The squares shown last are kept, so an unchanged
 * view isn't drawn again.
 */
#include "client/battle/sight/WarFog.h"

#include "client/battle/camera/TerrainCamera.h"
#include "engine/draw/Texture.h"
#include "engine/model/World.h"
#include "engine/object/Tween.h"

#include <algorithm>

constexpr int32_t Frame = 2; // squares around those in sight

void WarFog::OnCreate()
{
    const auto camera = TerrainCamera::Instance();
    if (!camera) return;
    camera->OnLayerChange.Add(this, &WarFog::OnLayerChange);
    // The event tells of later changes, so the layer that is already set has to be applied by
    // hand.
    OnLayerChange(0, camera->LayerIndex());
}

void WarFog::OnDestroy()
{
    World::GetSurroundings().shade = nullptr;
}

void WarFog::OnLayerChange(int32_t, int32_t to)
{
    const float wanted = to == 1 || to == 2 ? 0.26f : 0;
    Tween::Run(this, "darkness", World::GetSurroundings().shadeDarkness, wanted, 0.2f,
               [](float value) { World::GetSurroundings().shadeDarkness = value; });
}

void WarFog::Show(Vector2 corner, float squareSide, int32_t columns, const std::vector<uint8_t>& squares)
{
    Surroundings& surroundings = World::GetSurroundings();
    // Nothing is remembered while the darkness is 0, so the first call after it rises still draws.
    // Leaving at 0 columns also keeps the division below valid.
    if (surroundings.shadeDarkness == 0 || columns == 0 || (corner == _shownCorner && squares == _shownSquares)) return;
    _shownCorner = corner;
    _shownSquares = squares;
    const int32_t rows = static_cast<int32_t>(squares.size()) / columns;
    Draw(columns, rows);
    // The dark frame goes on to all sides.
    surroundings.shade = _picture;
    // With squares of 10, a corner at (100, 100) moves to (80, 80), and 5 columns become 9
    // squares, 90 wide.
    surroundings.shadeCorner = corner - static_cast<float>(Frame) * squareSide;
    surroundings.shadeSize = Vector2(columns + 2 * Frame, rows + 2 * Frame) * squareSide;
}

// Each square lights those around it a bit.
void WarFog::Draw(int32_t columns, int32_t rows)
{
    const int32_t width = columns + 2 * Frame, height = rows + 2 * Frame;
    if (!_picture || _picture->GetWidth() != width || _picture->GetHeight() != height) {
        _picture = std::make_shared<Texture>(width, height);
        _picture->SetFilter(Texture::Filter::Quick);
    }
    // Drawing subtracts from full darkness, so the old picture must be wiped first.
    _picture->Fill({1, 1, 1, 1});
    const std::span<uint8_t> bytes = _picture->GetBytes();
    for (int32_t row = 0; row < rows; row++)
        for (int32_t column = 0; column < columns; column++) {
            if (!_shownSquares[static_cast<size_t>(row) * columns + column]) continue;
            for (int32_t y = -1; y <= 1; y++)
                for (int32_t x = -1; x <= 1; x++) {
                    // Row 0 is the southernmost, but is written near the last line of the picture.
                    const int32_t line = height - 1 - (row + Frame + y);
                    uint8_t& dark = bytes[(static_cast<size_t>(line) * width + column + Frame + x) * 4 + 3];
                    // A square on its own goes from 255 to 226. One that is in sight with all 8
                    // neighbours loses 9 * 29 = 261, which stops at 0, fully clear.
                    dark = static_cast<uint8_t>(std::max(dark - 29, 0));
                }
        }
    _picture->Changed();
}
