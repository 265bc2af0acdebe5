#pragma once

#include "client/battle/camera/TerrainCamera.h"
#include "client/names.h"
#include "engine/maths/Colour.h"
#include "engine/object/Object.h"

#include <array>
#include <cstdint>
#include <map>
#include <vector>

// The ground itself: hills, beaches and the bed of the sea, as one surface over all blocks. It is made in pieces, as
// the camera comes near.
class Ground : public Component {
public:
    // None outside a battle.
    static Ref<Ground> Instance() { return _instance; }

    // Some of what is missing in and around the view. False when there is nothing left to make.
    bool Build(const TerrainCamera::Blocks& view);
    float HeightAt(Vector2 place) const { return PointAt(place).height; }
    // Points that follow the hills, and go straight over water, so high above.
    std::vector<Vector3> Lay(const std::vector<Vector2>& points, float above) const;

protected:
    void OnCreate() override;

private:
    struct Look {
        float height = 0;
        Vector3 colour{0};
    };

    void ReadLooks();
    const Look& LookOf(int32_t column, int32_t row) const;
    // With the colour of what lies there.
    Look PointAt(Vector2 place) const;
    Ref<Object> MakePiece(int32_t column, int32_t row);
    void MakeSea();

    static Ref<Ground> _instance;

    // By the ids of terrain models.
    std::array<Look, 256> _looks;
    std::map<std::pair<int32_t, int32_t>, Ref<Object>> _pieces;
};
