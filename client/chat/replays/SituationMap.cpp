/*
 * Draws the territories from a single texture of white shapes that are tinted as they are drawn.
 * SetMap measures each territory and packs its shape into the texture, Paint notes the old and new
 * colours with the times of the wipe, and Draw works out from the clock how far each wipe has
 * come. SetMap has to come first: Paint only reaches territories it has measured, and PlaceOf
 * reads the map's width.
 */
#include "client/chat/replays/SituationMap.h"

#include "config/tables/map.h"
#include "engine/Clock.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Texture.h"

#include <algorithm>

COMPONENT(SituationMap);

static constexpr int MAP_SIZE = 1024; // cells on a side

// A cell's column and row, the rows from the south.
static int ColumnOf(int32_t cell)
{
    // The low 14 bits are the column and the next 14 the row: 32773 is 2 * 16384 + 5, so column 5
    // in row 2.
    return cell & 0x3fff;
}
static int RowOf(int32_t cell)
{
    return cell >> 14 & 0x3fff;
}

void SituationMap::SetMap(std::shared_ptr<const MapDataSet> map)
{
    _data = std::move(map);
    _areas.clear();
    for (const auto& [territory, cut] : _data->_subarea.cuts)
        if (!cut.terList.empty()) _areas[territory] = Measure(cut.terList);
    MakeTexture();
}

SituationMap::Area SituationMap::Measure(const std::vector<int32_t>& cells) const
{
    // The limits start inside out, so that the first cell sets them. This needs at least one cell,
    // which is why SetMap leaves out empty territories.
    int left = MAP_SIZE, right = 0, top = MAP_SIZE, bottom = 0;
    for (int32_t cell : cells) {
        // Rows count from the south but y from the top, so row 0 becomes y 1023.
        const int x = std::min(ColumnOf(cell), MAP_SIZE - 1), y = MAP_SIZE - 1 - std::min(RowOf(cell), MAP_SIZE - 1);
        left = std::min(left, x), right = std::max(right, x);
        top = std::min(top, y), bottom = std::max(bottom, y);
    }
    Area area;
    // Both edges belong to the shape, hence the 1: columns 3 to 5 are 3 wide.
    area.place = {float(left), float(top), float(right - left + 1), float(bottom - top + 1)};
    return area;
}

// The shapes stand in rows, the highest first, with a cell between them.
void SituationMap::MakeTexture()
{
    constexpr int Width = 2 * MAP_SIZE;
    std::vector<Area*> byHeight;
    for (auto& [territory, area] : _areas)
        byHeight.push_back(&area);
    std::ranges::sort(byHeight, std::greater(), [](const Area* area) { return area->place.height; });
    int x = 0, y = 0, rowHeight = 0;
    for (Area* area : byHeight) {
        const int width = int(area->place.width) + 1, height = int(area->place.height) + 1;
        // At x 1500 a shape 600 wide would pass 2048, so it starts a new row below the tallest
        // shape of the last one.
        if (x + width > Width) x = 0, y += std::exchange(rowHeight, 0);
        area->shape = {float(x), float(y), area->place.width, area->place.height};
        x += width;
        rowHeight = std::max(rowHeight, height);
    }

    // The extra row keeps the height above 0 even without territories.
    _shapes = std::make_shared<Texture>(Width, y + rowHeight + 1);
    const std::span<uint8_t> bytes = _shapes->GetBytes();
    for (const auto& [territory, area] : _areas)
        for (int32_t cell : _data->_subarea.cuts.Get(territory)->terList) {
            const int column = int(area.shape.x) + ColumnOf(cell) - int(area.place.x);
            const int row = int(area.shape.y) + MAP_SIZE - 1 - RowOf(cell) - int(area.place.y);
            if (column < Width && row >= 0) std::fill_n(bytes.begin() + 4 * (ptrdiff_t(row) * Width + column), 4, 255);
        }
    _shapes->Changed();
}

void SituationMap::Paint(const std::map<int32_t, Colour>& colours, double seconds)
{
    const double now = Clock::Now();
    for (auto& [territory, area] : _areas) {
        const auto held = colours.find(territory);
        const Colour colour = held == colours.end() ? Colour{} : held->second;
        // A wipe under way to the same colour is not restarted. With no seconds the code goes on,
        // which ends such a wipe at once.
        if (area.to == colour && seconds > 0) continue;
        area.from = area.to;
        area.to = colour;
        area.begin = now;
        area.end = now + seconds;
    }
}

Vector2 SituationMap::PlaceOf(int32_t territory) const
{
    // Keeps an unset width from dividing by zero.
    const auto blocks = float(std::max(_data->_map._width, 1));
    // The territory's number is itself read as a cell; the row is turned over because y runs
    // downwards.
    return Vector2(float(ColumnOf(territory)) / blocks, 1 - float(RowOf(territory)) / blocks) * GetSize();
}

void SituationMap::Draw(Canvas& canvas)
{
    if (!_shapes) return;
    const double now = Clock::Now();
    canvas.Push();
    canvas.Scale(GetSize() / float(MAP_SIZE));
    for (const auto& [territory, area] : _areas) {
        // Testing the end first also avoids dividing by zero when the wipe takes no time.
        const double share = now >= area.end ? 1 : (now - area.begin) / (area.end - area.begin);
        // Whole cells let both parts meet without a gap: at width 10 and share 0.34, cells 0 to 2
        // show the new colour and the rest the old.
        const float middle = std::round(area.place.width * float(share));
        const auto draw = [&](float from, float to, Colour colour) {
            if (from < to)
                canvas.Image(*_shapes, {area.shape.x + from, area.shape.y, to - from, area.shape.height},
                             {area.place.x + from, area.place.y, to - from, area.place.height}, colour);
        };
        draw(0, middle, area.to);
        draw(middle, area.place.width, area.from);
    }
    canvas.Pop();
}
