/*
 * Makes one surface of height and colour out of the grid of map blocks. PointAt is the heart of
 * it: it blends the looks of four blocks, which ReadLooks must have stored before, and nothing
 * else goes into it. MakePiece samples it into meshes, while HeightAt and Lay sample it for what
 * stands or lies on the ground, so a change to PointAt moves all of them together. Build keeps the
 * pieces around the view and drops the others, a few steps at a time.
 */
#include "client/battle/map/Ground.h"

#include "client/battle/map/Common.h"
#include "client/battle/map/GroundLook.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/core/loading/ResourceLoader.h"
#include "config/tables/map.h"
#include "config/tables/terrain.h"
#include "engine/assets/Prefab.h"
#include "engine/model/Mesh.h"
#include "engine/model/Renderer.h"

#include <algorithm>
#include <cmath>

COMPONENT(GroundLook, height, colour);

namespace {

constexpr int32_t PieceBlocks = 8;
// Must stay even, as AddSquares takes the squares two by two. With 8 blocks to a piece, a block is
// 8 squares wide.
constexpr int32_t Squares = 64; // of a piece, on each side
constexpr float PieceSide = PieceBlocks * TerrainDatabase::BlockSide;
constexpr float SquareSide = PieceSide / Squares;
// The limit holds for one call of Build, so it is per frame only if Build is called once a frame.
constexpr int32_t PiecesPerFrame = 2;
constexpr int32_t Shore = 5; // blocks around the map
constexpr float DeepestSea = -14;
constexpr Vector3 Sand(0.76f, 0.70f, 0.52f), SeaBed(0.16f, 0.30f, 0.33f), Dry(0.60f, 0.58f, 0.33f),
    Lush(0.33f, 0.46f, 0.22f), Snow(0.93f, 0.94f, 0.96f);

float Dice(int32_t x, int32_t y)
{
    // The same corner gives the same number each time, so pieces can be dropped and made again
    // without a change. Unsigned numbers may wrap here. The upper 24 bits fit a float exactly, so
    // the result stays below 1.
    uint32_t mixed = static_cast<uint32_t>(x) * 374761393u + static_cast<uint32_t>(y) * 668265263u;
    mixed = (mixed ^ mixed >> 13) * 1274126177u;
    return static_cast<float>(mixed >> 8) / static_cast<float>(1 << 24);
}

// From 0 to 1, in soft waves of that length.
float Noise(Vector2 place, float length)
{
    place /= length;
    // Rounding down before the cast keeps the waves whole left of zero: -0.5 belongs to corner -1,
    // not 0. The smooth share hides the lines between the corners.
    const Vector2 corner = glm::floor(place), part = glm::smoothstep(Vector2(0), Vector2(1), place - corner);
    const auto x = static_cast<int32_t>(corner.x), y = static_cast<int32_t>(corner.y);
    return glm::mix(glm::mix(Dice(x, y), Dice(x + 1, y), part.x), glm::mix(Dice(x, y + 1), Dice(x + 1, y + 1), part.x),
                    part.y);
}

// Uneven hills.
float Ridges(Vector2 place)
{
    float height = 0.3f, share = 0.5f;
    // Three rounds, with lengths 190, 85.5 and about 38.5 and shares 0.5, 0.25 and 0.125, so the
    // result lies between 0.3 and 1.175. Adding the length to the place keeps the waves from
    // lining up.
    for (float length = 190; length > 20; length *= 0.45f, share *= 0.5f) {
        // The crest is where the noise is 0.5, which gives 1; noise of 0 or 1 gives 0. Squaring
        // makes the crests narrower.
        const float ridge = 1 - std::abs(2 * Noise(place + length, length) - 1);
        height += share * ridge * ridge;
    }
    return height;
}

Vector3 Paint(Vector3 colour, float height, Vector2 place)
{
    // The edges of smoothstep go from high to low here and below, so that the share grows as the
    // ground falls.
    if (height < -0.3f)
        return glm::mix(Sand, SeaBed, glm::smoothstep(Common::SEA_HEIGHT - 0.5f, DeepestSea * 0.8f, height));
    const float meadows = Noise(place, 260) * 0.6f + Noise(place + 900.f, 70) * 0.4f;
    const Vector3 grass = glm::mix(Lush, Dry, glm::smoothstep(0.3f, 0.75f, meadows));
    colour = glm::mix(colour, grass, 0.6f * glm::smoothstep(14.f, 0.f, height));
    // Noise lowers the snow line by up to 8: the first snow can lie just above 34, and from 50 on
    // it covers everything.
    colour = glm::mix(colour, Snow, glm::smoothstep(42.f, 50.f, height + 8 * Noise(place, 20)));
    return glm::mix(colour, Sand, glm::smoothstep(-0.02f, -0.3f, height));
}

}

Ref<Ground> Ground::_instance;

void Ground::OnCreate()
{
    _instance = this;
    ReadLooks();
    MakeSea();
}

void Ground::ReadLooks()
{
    for (const auto& [id, model] : TerrainDatabase::TerrainModels()) {
        const auto prefab = ResourceLoader::GetSharedBattleAsset<Prefab>(model.__name + ".prefab");
        const Ref<Object> tile = prefab ? prefab->Make() : Ref<Object>();
        const GroundLook plain;
        const auto look = tile ? tile->Get<GroundLook>() : Ref<GroundLook>();
        const GroundLook& found = look ? *look : plain;
        // A model without a prefab, or whose prefab has no GroundLook, gets the default values.
        // The ids are used as places in an array of 256.
        _looks[id] = {found.height, {found.colour.r, found.colour.g, found.colour.b}};
        if (tile) tile->DestroyNow();
    }
}

// Around the map its edge goes on for a while; then comes the sea.
const Ground::Look& Ground::LookOf(int32_t column, int32_t row) const
{
    const int32_t last = TerrainDatabase::Side() - 1;
    // How many blocks the place is outside the map; 0 or less is inside. On a map with a side of
    // 10, column 12 in row 3 is 3 away and takes the look of column 9, while column 15 is 6 away
    // and is sea.
    const int32_t away = std::max({-column, -row, column - last, row - last});
    const MapCell* block =
        away > Shore ? nullptr : TerrainDatabase::FindBlock(std::clamp(column, 0, last), std::clamp(row, 0, last));
    return _looks[block ? block->_mid : TerrainDatabase::SeaId()];
}

// Between the middles of four blocks. No border is straight.
Ground::Look Ground::PointAt(Vector2 place) const
{
    // Shifts the place by up to 18 units each way before the blocks are looked up, which bends the
    // borders between them.
    const Vector2 bent = place + (Vector2(Noise(place, 45), Noise(place + 300.f, 45)) - 0.5f) * 36.f;
    // The middle of block 2 is at 2.5 block sides; taking off the half makes that 2, with nothing
    // left over, so block 2 alone counts there.
    const Vector2 blocks = bent / TerrainDatabase::BlockSide - 0.5f, corner = glm::floor(blocks);
    const Vector2 part = glm::smoothstep(Vector2(0.1f), Vector2(0.9f), blocks - corner);
    const auto x = static_cast<int32_t>(corner.x), y = static_cast<int32_t>(corner.y);
    Look point;
    // The share of blocks above the plain, and their heights times their shares. They are kept
    // apart from the rest so that a hill starts only when its blocks have more than 0.45 of the
    // share. With a share of 0.725 and a height of 30 the smoothstep gives 0.5, so 15 is left
    // before Ridges is applied.
    float hills = 0, hill = 0;
    for (int i = 0; i < 4; i++) {
        const Look& look = LookOf(x + i % 2, y + i / 2);
        const float share = (i % 2 ? part.x : 1 - part.x) * (i / 2 ? part.y : 1 - part.y);
        hills += look.height > 0 ? share : 0;
        (look.height > 0 ? hill : point.height) += look.height * share;
        point.colour += look.colour * share;
    }
    // Where units go the ground is flat: hills rise, and water begins, where their blocks do.
    if (hills > 0) point.height += hill / hills * glm::smoothstep(0.45f, 1.f, hills) * Ridges(place);
    // Makes the shore shallow while 0 and DeepestSea stay where they are: -7 becomes about -3.
    // Both numbers are negative, so pow gets a positive base.
    if (point.height < 0) point.height = DeepestSea * std::pow(point.height / DeepestSea, 2.2f);
    point.colour = Paint(point.colour, point.height, place);
    return point;
}

std::vector<Vector3> Ground::Lay(const std::vector<Vector2>& points, float above) const
{
    // The second number of a point becomes the third of the result, as height is in between. What
    // lies between two points is not looked at.
    std::vector<Vector3> laid;
    for (const Vector2& point : points)
        laid.push_back({point.x, std::max(HeightAt(point), 0.f) + above, point.y});
    return laid;
}

bool Ground::Build(const TerrainCamera::Blocks& view)
{
    const auto pieceOf = [](int32_t block) { return block / PieceBlocks; };
    // One more all around: the camera also sees what lies outside the map.
    const int32_t left = pieceOf(view.minCol) - 1, right = pieceOf(view.maxCol) + 1;
    // A view of blocks 10 to 20 lies in pieces 1 and 2, so pieces 0 to 3 are kept.
    const int32_t bottom = pieceOf(view.minRow) - 1, top = pieceOf(view.maxRow) + 1;
    std::erase_if(_pieces, [&](auto& piece) {
        const auto [column, row] = piece.first;
        const bool isFar = column < left || column > right || row < bottom || row > top;
        if (isFar) piece.second->Destroy();
        return isFar;
    });
    int32_t budget = PiecesPerFrame;
    for (int32_t row = bottom; row <= top; row++)
        for (int32_t column = left; column <= right; column++) {
            if (_pieces.contains({column, row})) continue;
            // Only a missing piece beyond the budget leads here. If exactly two were missing, both
            // are made and the answer is already false.
            if (budget-- == 0) return true;
            _pieces[{column, row}] = MakePiece(column, row);
        }
    return false;
}

static Ref<MeshRenderer> MakeRenderer(const std::string& name, Ref<Object> parent)
{
    // The name serves for the object and for its material file. Each call makes a mesh of its own,
    // which the caller fills.
    const Ref<MeshRenderer> shown = Object::Make(name, parent)->Add<MeshRenderer>();
    shown->mesh = std::make_shared<Mesh>();
    if (const auto material = ResourceLoader::GetSharedBattleAsset<Material>(name + ".mat")) shown->material = material;
    return shown;
}

static uint32_t Corner(int32_t x, int32_t y)
{
    // Corners are stored row by row, 65 to a row, in the order in which MakePiece adds them.
    return static_cast<uint32_t>(x + y * (Squares + 1));
}

// Two by two squares of a plain, within the piece.
static bool IsFlat(const Mesh& mesh, int32_t x, int32_t y)
{
    // What lies in the next piece counts as uneven, so the rim of a piece keeps all its corners
    // and fits its neighbour, whatever that one looks like.
    if (x < 0 || y < 0 || x >= Squares || y >= Squares) return false;
    // Comparing with exactly 0 works because blocks of height 0, and hills with too small a share,
    // add exactly 0.
    for (int32_t i = 0; i < 9; i++)
        if (mesh.points[Corner(x + i % 3, y + i / 3)].y != 0) return false;
    return true;
}

// On a plain one large square does for four.
static void AddSquares(Mesh& mesh, int32_t x, int32_t y)
{
    const auto add = [&](uint32_t a, uint32_t b, uint32_t c) {
        mesh.triangles.insert(mesh.triangles.end(), {a, b, c});
    };
    if (!IsFlat(mesh, x, y)) {
        for (int32_t i = 0; i < 4; i++) {
            // One row further on is 65 corners later. Both triangles turn the same way as the
            // large ones below.
            const uint32_t a = Corner(x + i % 2, y + i / 2), b = a + Squares + 1;
            add(a, b, b + 1);
            add(a, b + 1, a + 1);
        }
        return;
    }
    // Where the neighbour has a corner there is one, too: else there would be gaps.
    std::vector<uint32_t> around;
    const auto side = [&](uint32_t from, uint32_t middle, int32_t neighbourX, int32_t neighbourY) {
        around.push_back(from);
        if (!IsFlat(mesh, neighbourX, neighbourY)) around.push_back(middle);
    };
    // The four sides go around in one direction, each beginning where the last one ended; the
    // triangles take their facing from this order.
    side(Corner(x, y), Corner(x, y + 1), x - 2, y);
    side(Corner(x, y + 2), Corner(x + 1, y + 2), x, y + 2);
    side(Corner(x + 2, y + 2), Corner(x + 2, y + 1), x + 2, y);
    side(Corner(x + 2, y), Corner(x + 1, y), x, y - 2);
    if (around.size() == 4) {
        add(around[0], around[1], around[2]);
        return add(around[0], around[2], around[3]);
    }
    // A fan around the middle corner, closed by the remainder. One uneven neighbour gives five
    // corners and so five triangles, instead of eight.
    for (size_t i = 0; i < around.size(); i++)
        add(Corner(x + 1, y + 1), around[i], around[(i + 1) % around.size()]);
}

Ref<Object> Ground::MakePiece(int32_t column, int32_t row)
{
    const Ref<MeshRenderer> piece = MakeRenderer("ground", &Owner());
    Mesh& mesh = *piece->mesh;
    const Vector2 corner = Vector2(column, row) * PieceSide;
    // With one more point on each side, for the slopes.
    constexpr int32_t Points = Squares + 3;
    // Holds 67 points to a row and starts one square outside the piece, so the piece's own first
    // corner is at x = 1, y = 1.
    std::vector<Look> points;
    for (int32_t y = -1; y <= Squares + 1; y++)
        for (int32_t x = -1; x <= Squares + 1; x++)
            points.push_back(PointAt(corner + Vector2(x, y) * SquareSide));
    constexpr size_t Corners = (Squares + 1) * (Squares + 1);
    mesh.points.reserve(Corners);
    mesh.normals.reserve(Corners);
    mesh.colours.reserve(Corners);
    for (int32_t y = 1; y < Points - 1; y++)
        for (int32_t x = 1; x < Points - 1; x++) {
            const Look* point = &points[x + y * Points];
            // Taken from the neighbours on both sides: level ground points straight up, and a rise
            // as large as the distance between them tilts it by 45 degrees. Thanks to the extra
            // points the light does not break at the rim of a piece.
            const Vector3 slope(point[-1].height - point[1].height, 2 * SquareSide,
                                point[-Points].height - point[Points].height);
            mesh.points.push_back({corner.x + static_cast<float>(x - 1) * SquareSide, point->height,
                                   corner.y + static_cast<float>(y - 1) * SquareSide});
            mesh.normals.push_back(Normalized(slope));
            mesh.colours.push_back({point->colour.x, point->colour.y, point->colour.z, 1});
        }
    // All points must be in the mesh by now, since AddSquares also looks at the heights of
    // neighbouring squares.
    for (int32_t y = 0; y < Squares; y += 2)
        for (int32_t x = 0; x < Squares; x += 2)
            AddSquares(mesh, x, y);
    mesh.triangles.shrink_to_fit();
    return &piece->Owner();
}

// With its bed, which also lies where no pieces are.
void Ground::MakeSea()
{
    const float side = static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    const float low = -6 * PieceSide, high = side + 6 * PieceSide;
    // The bed lies 1 below DeepestSea, to stay under the pieces. Both planes reach 6 pieces beyond
    // the map on each side.
    for (const auto& [name, height, colour] :
         {std::tuple("sea", Common::SEA_HEIGHT, Vector3(1)), std::tuple("ground", DeepestSea - 1, SeaBed)}) {
        const Ref<MeshRenderer> plane = MakeRenderer(name, &Owner());
        plane->mesh->points = {{low, height, low}, {low, height, high}, {high, height, high}, {high, height, low}};
        plane->mesh->colours.assign(4, {colour.x, colour.y, colour.z, 1});
        plane->mesh->triangles = {0, 1, 2, 0, 2, 3};
    }
}
