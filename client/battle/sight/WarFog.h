#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>
#include <vector>

namespace engine {
class Texture;
}

// Darkens the land that the player's side doesn't see, on the zoom layers that give an overview.
class WarFog : public Component {
public:
    // The squares in sight, row by row from that corner in the south-west; there are none around them.
    void Show(Vector2 corner, float squareSide, int32_t columns, const std::vector<uint8_t>& squares);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnLayerChange(int32_t from, int32_t to);
    void Draw(int32_t columns, int32_t rows);

    std::shared_ptr<Texture> _picture;
    Vector2 _shownCorner{0};
    std::vector<uint8_t> _shownSquares;
};
