/*
 * Draws many copies of one mesh over a block, with places worked out from the owner's position and
 * the seed alone, apart from the ground's height. They are kept until the owner stands elsewhere,
 * so a tile that is used again gets new ones, and one that returns to its block looks as before. A
 * changed count, seed or size shows only after such a move.
 */
#include "client/battle/map/Scatter.h"

#include "client/battle/map/Ground.h"
#include "client/battle/map/TerrainDatabase.h"
#include "engine/assets/AssetField.h"
#include "engine/maths/Quaternion.h"
#include "engine/model/CameraView.h"
#include "engine/model/Mesh.h"

#include <glm/ext/matrix_transform.hpp>

#include <random>

// Like MeshRenderer, whose shapes and material it has.
static const int registered = ComponentClass::Of<Scatter>().Register(
    "Scatter",
    {Field::Of<&Scatter::mesh>("lines"), Field::Of<&Scatter::material>("material"), Field::Of<&Scatter::count>("count"),
     Field::Of<&Scatter::enabled>("enabled"), Field::Of<&Scatter::least>("least"), Field::Of<&Scatter::most>("most"),
     Field::Of<&Scatter::seed>("seed")});

void Scatter::Show(CameraView& view)
{
    if (!mesh || !material) return;
    const Vector3 now = Owner().Position();
    if (now != _corner) Place(now);
    const Vector3 middle = now + Vector3(TerrainDatabase::BlockSide / 2, 0, TerrainDatabase::BlockSide / 2);
    // Copies reach at most 41 units from the middle along each axis, about 58 at a corner, which
    // is less than the 64 given here.
    if (view.Sees(middle, TerrainDatabase::BlockSide)) view.Add(*mesh, *material, _copies, middle);
}

// Evenly, without heaps and holes, and a little over the edge: woods have no straight one.
void Scatter::Place(Vector3 now)
{
    _corner = now;
    _copies.clear();
    std::minstd_rand random(static_cast<uint32_t>(ToInt(now.x) * 7919 + ToInt(now.z) * 104729 + seed * 31 + 1));
    // Seeds that lie close together give related first numbers in so simple a generator.
    random.discard(3);
    const auto between = [&](float low, float high) {
        return std::uniform_real_distribution<float>(low, high)(random);
    };
    constexpr float Over = 7;
    // Only the fraction of the part counts, spread over 78 units from 7 before the corner: 1.25
    // gives 0.25 * 78 - 7 = 12.5.
    const auto along = [](float from, float part) {
        return from - Over + (part - std::floor(part)) * (TerrainDatabase::BlockSide + 2 * Over);
    };
    const float first = between(0, 1), second = between(0, 1);
    const Ref<Ground> ground = Ground::Instance();
    for (int32_t i = 0; i < count; i++) {
        const float x = along(now.x, first + static_cast<float>(i) * 0.7548777f) + between(-2, 2);
        const float z = along(now.z, second + static_cast<float>(i) * 0.5698403f) + between(-2, 2);
        const float height = ground ? ground->HeightAt({x, z}) : 0;
        // Copies in the water are left out, not moved, so there can be fewer than count.
        if (height < -0.5f) continue;
        Matrix place = glm::translate(Matrix(1), Vector3(x, height, z));
        place *= glm::mat4_cast(FromEuler({0, between(0, 360), 0}));
        const float light = between(0.86f, 1.1f);
        // The distribution needs least to be no greater than most.
        _copies.emplace_back(glm::scale(place, Vector3(between(least, most))), Colour{light, light, light, 1});
    }
}
