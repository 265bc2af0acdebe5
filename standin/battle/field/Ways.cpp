/*
 * Finds ways over a square map whose blocks are closed, open or narrow. The constructor sorts the
 * blocks, Find searches from block to block, and CostOf prices a straight piece by testing places
 * along it with IsOpen. Closed ground is dear but not forbidden, so Find has an answer even where
 * the ends are cut off from each other. An object without blocks lets everything pass.
 */
#include "standin/battle/field/Ways.h"

#include "config/tables/map.h"
#include "standin/battle/field/Places.h"

#include <algorithm>
#include <limits>
#include <queue>

namespace standin {

using namespace qv;

// Between what is closed in the west and in the east there may only be a bridge: one keeps to its middle.
enum : uint8_t { Closed, Open, Narrow };

Ways::Ways(const MapDefine& map, std::initializer_list<uint8_t> models) : side(map._width)
{
    for (const MapCell& block : map._cells)
        open.push_back(std::ranges::find(models, block._mid) != models.end() ? Open : Closed);
    for (size_t i = 1; i + 1 < open.size(); ++i)
        if (open[i] == Open && open[i - 1] == Closed && open[i + 1] == Closed) open[i] = Narrow;
}

size_t Ways::BlockAt(const Vector2D& place) const
{
    // Places beyond the map count as part of the block at its edge, which keeps the index valid.
    // With 10 blocks a side, column 3 in row 2 is block 23.
    const auto along = [this](float way) { return std::clamp(static_cast<int32_t>(way / BlockSide), 0, side - 1); };
    return static_cast<size_t>(along(place.x) + along(place.y) * side);
}

Vector2D Ways::MiddleOf(size_t block) const
{
    return {(static_cast<float>(block % side) + 0.5f) * BlockSide,
            (static_cast<float>(block / side) + 0.5f) * BlockSide};
}

bool Ways::IsOpen(const Vector2D& place) const
{
    constexpr float HalfRoad = 11;
    // The test for an empty map must come before BlockAt, which would otherwise clamp between 0
    // and -1.
    const uint8_t block = open.empty() ? uint8_t{Open} : open[BlockAt(place)];
    // A narrow block is closed to the west and east, so the road runs north and south and only x
    // matters: less than 11 from the middle is open.
    return block == Narrow ? std::abs(std::fmod(place.x, BlockSide) - BlockSide / 2) < HalfRoad : block == Open;
}

Vector2D Ways::Nearest(const Vector2D& place) const
{
    if (IsOpen(place)) return place;
    constexpr float Inside = 20, OnRoad = 10; // from the middle of a block
    Vector2D nearest = place;
    float least = std::numeric_limits<float>::max();
    for (size_t i = 0; i < open.size(); ++i) {
        if (open[i] == Closed) continue;
        const Vector2D middle = MiddleOf(i);
        // 10 is less than the 11 that IsOpen allows, so the place found on a bridge counts as open
        // itself.
        const float aside = open[i] == Narrow ? OnRoad : Inside;
        const Vector2D within{std::clamp(place.x, middle.x - aside, middle.x + aside),
                              std::clamp(place.y, middle.y - Inside, middle.y + Inside)};
        if (const float distance = Distance(within, place); distance < least) nearest = within, least = distance;
    }
    // Still the place itself if every block is closed.
    return nearest;
}

float Ways::CostOf(const Vector2D& from, const Vector2D& to) const
{
    constexpr float Step = 16, Wide = 10, AtEdge = 10, OffRoad = 100;
    const Vector2D way = to - from;
    const float length = Length(way), steps = std::ceil(length / Step);
    const Vector2D aside = Vector2D{way.y, -way.x} * (Wide / length);
    // The cost starts at the length and only grows, so it is never below the distance; Find relies
    // on that. A line of 40 is tested in the middle of 3 steps, each standing for a third of it.
    // Closed all along it costs 40 + 100 * 40 = 4040, with one side closed 40 + 10 * 40 = 440.
    float cost = length;
    for (float i = 0.5f; i < steps; ++i) {
        const Vector2D place = from + way * (i / steps);
        const int edges = !IsOpen(place + aside) + !IsOpen(place - aside);
        cost += (IsOpen(place) ? AtEdge * static_cast<float>(edges) : OffRoad) * length / steps;
    }
    return cost;
}

// From block to block, but straight from an earlier one where that is no worse.
std::vector<Vector2D> Ways::Find(const Vector2D& from, const Vector2D& to) const
{
    struct Node {
        float cost = std::numeric_limits<float>::max();
        size_t before = 0;
        bool isDone = false;
    };
    if (open.empty()) return {to};
    const size_t start = BlockAt(from), end = BlockAt(to);
    // The cost equals the distance only if no test met anything closed, on the line or beside it;
    // then no search is needed.
    if (start == end || CostOf(from, to) <= Distance(from, to)) return {to};
    // The first and last blocks stand for the exact ends and not for their middles, so the way
    // ends where it was asked to.
    const auto placeOn = [&](size_t block) { return block == start ? from : block == end ? to : MiddleOf(block); };

    std::vector<Node> nodes(open.size());
    std::priority_queue<std::pair<float, size_t>, std::vector<std::pair<float, size_t>>, std::greater<>> next;
    nodes[start] = {0, start};
    next.emplace(0, start);
    // Neighbours are taken even if they are closed, so the end is reached sooner or later and the
    // queue doesn't run empty before.
    while (!nodes[end].isDone) {
        const size_t block = next.top().second;
        next.pop();
        // A block is queued again whenever a cheaper way to it turns up; the entries left over are
        // skipped here.
        if (std::exchange(nodes[block].isDone, true)) continue;
        const auto column = static_cast<int32_t>(block) % side, row = static_cast<int32_t>(block) / side;
        for (int32_t y = std::max(row - 1, 0); y <= std::min(row + 1, side - 1); ++y)
            for (int32_t x = std::max(column - 1, 0); x <= std::min(column + 1, side - 1); ++x) {
                const auto neighbour = static_cast<size_t>(x + y * side);
                const Vector2D place = placeOn(neighbour);
                // The block's own predecessor is tried first, and the block itself must be
                // strictly cheaper to replace it. Over open ground in a straight line the block
                // between thus drops out and is no turning point.
                for (const size_t before : {nodes[block].before, block}) {
                    const Vector2D last = placeOn(before);
                    Node& node = nodes[neighbour];
                    // The plain distance is the least that the piece can cost. Where even that is
                    // no gain, the tests of CostOf are saved.
                    if (node.isDone || nodes[before].cost + Distance(last, place) >= node.cost) continue;
                    const float cost = nodes[before].cost + CostOf(last, place);
                    if (cost >= node.cost) continue;
                    node = {cost, before};
                    // Ordered by the cost so far plus the straight distance to the end, so blocks
                    // towards the end come first.
                    next.emplace(cost + Distance(place, to), neighbour);
                }
            }
    }
    std::vector<Vector2D> way;
    // Followed back from the end, each place put in front. The start is left out, as the unit is
    // there already.
    for (size_t block = end; block != start; block = nodes[block].before)
        way.insert(way.begin(), placeOn(block));
    return way;
}

}
