/*
 * Builds battlefield maps from text files in which letters draw the ground and the places, and
 * further lines describe places, roads, decorations and camera trips. MapText reads the whole text
 * first and checks its places against the picture; Make then works out which place each block and
 * each pixel belongs to, and the result is marshalled and zipped. The letters' grounds come from
 * one table shared by the maps, which also becomes the tile set. Faults are thrown with their line
 * number in front, as MakeMaps hands them on to Faults without one.
 */
#include "tools/content/Maps.h"

#include "config/tables/map.h"
#include "config/tables/terrain.h"
#include "engine/files/Files.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cmath>
#include <sstream>
#include <stdexcept>
#include <vector>

namespace content {

namespace fs = std::filesystem;
using namespace qv;

namespace {

constexpr int BlockSide = 64;     // logic units
constexpr int PictureSide = 1024; // pixels of the situation map
// Goes into an id's bits from 28 up; other kinds of place have 0 there.
constexpr int CityKind = 1;
constexpr int BuildingPlaces = 12; // around a city
// From the city's middle, in logic units. Half a block is 32, so at 48 the twelve points all lie
// outside the city's own block.
constexpr float BuildingDistance = 48;

struct Ground {
    uint8_t id = 0;
    std::string model;
    int32_t passable = 0;
};

// Comes from two sources: its own line gives kind, area, name and goods, and the picture gives
// column and row.
struct Place {
    std::string kind;
    int area = 0;
    std::string name;
    std::vector<ResourceDisAttr> goods;
    // Stay -1 until FindPlaces meets the letter in the picture, which is how it knows of places
    // that were never drawn.
    int column = -1, row = -1;

    // Column in the lowest 14 bits, row in the next 14, kind above: a city at column 3, row 2 is 3
    // + 32768 + 268435456 = 268468227. Columns and rows must stay below 16384 or they would run
    // into each other.
    int32_t Id() const { return column | row << 14 | (kind == "city" ? CityKind : 0) << 28; }
    Vec2 Middle() const
    {
        // Column 3, row 2 gives 224, 160.
        return {(static_cast<float>(column) + 0.5f) * BlockSide, (static_cast<float>(row) + 0.5f) * BlockSide};
    }
};

template <class T>
std::string Bytes(const T& object)
{
    qvio::OctetsStream os;
    object.Marshal(os);
    return {reinterpret_cast<const char*>(os.Written().data()), os.Written().size()};
}

// A line like "w,2,water,0" is letter, id, model and passable. Commas become spaces for the stream
// to split at, so a cell can't have spaces in it or be empty. Lines without these four parts are
// passed over, and a letter's last line counts.
std::map<char, Ground> ReadGround(const fs::path& file)
{
    std::map<char, Ground> grounds;
    std::istringstream lines(ReadFile(file));
    std::string line;
    std::getline(lines, line); // the names of the columns
    while (std::getline(lines, line)) {
        std::ranges::replace(line, ',', ' ');
        char letter = 0;
        int id = 0;
        Ground ground;
        if (std::istringstream(line) >> letter >> id >> ground.model >> ground.passable) {
            // Ids must fit into a byte, 0 to 255.
            ground.id = static_cast<uint8_t>(id);
            grounds[letter] = ground;
        }
    }
    return grounds;
}

// Each ground becomes a tile of one cell, the same all over. Tiles are found by id and not by
// letter: a map's blocks carry that id, so maps and tile set must come from the same table.
std::string MakeTiles(const std::map<char, Ground>& grounds)
{
    TerrainTileSet tiles;
    for (const auto& [letter, ground] : grounds) {
        TerrainCell cell{._mid = ground.id};
        cell._grid.assign(64, ground.passable);
        tiles._tiles[ground.id] = {._id = ground.id, .__name = ground.model, ._cells = {cell}};
    }
    return Bytes(tiles);
}

// One map's text, read and checked by the constructor, which throws at the first fault. An object
// that exists has a square picture and at least one place, and each place is in the picture; Make
// relies on that.
class MapText {
public:
    MapText(const std::string& text, const std::map<char, Ground>& grounds) : grounds(grounds)
    {
        std::istringstream lines(text);
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            // Counts skipped lines too, so that the number is the one an editor shows.
            ++number;
            try {
                if (!line.empty() && line[0] != '#') ReadLine(line);
            } catch (const std::exception& wrong) {
                throw std::runtime_error(fmt::format("{}: {}", number, wrong.what()));
            }
        }
        if (picture.empty()) throw std::runtime_error("1: there is no picture");
        // Waits for the last line, since places may be described before or after the picture.
        FindPlaces();
    }

    MapDataSet Make() const
    {
        MapDataSet map;
        const int width = static_cast<int>(picture.size());
        map._map._width = width;
        // A place's position in here is its territory's number. The key points are filled in the
        // same loop, so the numbers in _ters are positions among them as well.
        std::vector<const Place*> order;
        for (const auto& [letter, place] : places) {
            order.push_back(&place);
            map._map._keyPoints.push_back(place.Id());
            AddPlace(map, place);
        }
        std::vector<int> nearest;
        for (int row = 0; row < width; ++row)
            for (int column = 0; column < width; ++column) {
                // Blocks go row by row from the south, so the one at column, row is number column
                // + row * width.
                map._map._cells.push_back({._mid = GroundAt(column, row).id});
                nearest.push_back(NearestTo(order, static_cast<float>(column), static_cast<float>(row)));
                map._map._ters.push_back(static_cast<int16_t>(nearest.back()));
                map._subarea.cutarea.push_back(static_cast<uint8_t>(order[nearest.back()]->area));
            }
        AddPicture(map, order, width);
        map._decorations = decorations;
        map._camTrip = camera;
        for (const std::string& road : roads) {
            // Both ends must be places, as their ids are the key; a digit there throws. In
            // between, digits may bend the road.
            PathBean& path = map._road.pathMap[{PlaceOf(road.front()).Id(), PlaceOf(road.back()).Id()}];
            for (const char letter : road)
                path.v2List.push_back(MiddleOf(letter));
        }
        return map;
    }

private:
    // A line with a single word is a row of the picture. With more words, the first tells what it
    // is: road, put, trip, or else a place's letter.
    void ReadLine(const std::string& line)
    {
        std::istringstream words(line);
        std::string first, second;
        words >> first >> second;
        if (second.empty()) {
            if (!picture.empty() && picture[0].size() != first.size())
                throw std::runtime_error("the rows differ in length");
            // The text has north at the top, but row 0 is the south: each new line goes in front,
            // so the last one ends up as row 0.
            picture.insert(picture.begin(), first); // from the south up
        } else if (first == "road") {
            std::string road = second.substr(0, 1);
            // One letter of each word counts: "road A 1 B" is kept as "A1B".
            for (std::string next; words >> next;)
                road += next[0];
            if (road.size() < 2) throw std::runtime_error("a road joins two places");
            roads.push_back(road);
        } else if (first == "put") {
            // A word that is no number makes stoi throw, which the constructor reports with the
            // line like any other fault.
            AddDecoration(std::stoi(second), words);
        } else if (first == "trip") {
            AddTripStop(std::stoi(second), words);
        } else {
            Place& place = places[first[0]];
            place.kind = second;
            if (!(words >> place.area >> place.name)) throw std::runtime_error("needs KIND AREA NAME");
            for (std::string goods; words >> goods;) {
                ResourceDisAttr resource;
                if (std::sscanf(goods.c_str(), "%d=%d", &resource.resId, &resource.total) != 2)
                    throw std::runtime_error("needs GOODS=AMOUNT: " + goods);
                place.goods.push_back(resource);
            }
        }
    }

    // One with values of its own does something by itself.
    void AddDecoration(int32_t id, std::istringstream& words)
    {
        Vec2 block;
        float size = 1, degrees = 0;
        if (!(words >> block.x >> block.y >> size >> degrees))
            throw std::runtime_error("needs COLUMN ROW SIZE DEGREES");
        // Whole numbers are the edges of blocks, as no half is added here: column 2 is at 128, and
        // 2.5, at 160, is the block's middle.
        const Vec2 place{block.x * BlockSide, block.y * BlockSide};
        const float angle = degrees * 3.14159265f / 180;
        // Degrees turn from north to east: 0 is (0, 1), 90 is (1, 0).
        const Vec2 direction{std::sin(angle), std::cos(angle)};
        qvio::Map<std::string, std::string> values;
        for (std::string value; words >> value;) {
            const size_t between = value.find('=');
            if (between == value.npos) throw std::runtime_error("needs NAME=VALUE: " + value);
            values[value.substr(0, between)] = value.substr(between + 1);
        }
        // A plain decoration has the given number as its id. An active one has it as its model,
        // and gets an id of its own, counted from 1 in the order of the lines.
        if (values.empty())
            decorations.decorations.push_back({.id = id, .scale = size, .pos = place, .angle = direction});
        else
            decorations.activeDecos.push_back({.id = static_cast<int32_t>(decorations.activeDecos.size()) + 1,
                                               .scale = {size, size, size},
                                               .pos = place,
                                               .angle = direction,
                                               .modelId = id,
                                               .paramMap = values});
    }

    // One line is one place of the camera on its way.
    void AddTripStop(int32_t id, std::istringstream& words)
    {
        float east = 0, north = 0;
        CameraTripNode stop;
        if (!(words >> east >> north >> stop.position.y >> stop.rotation.x >> stop.rotation.y >> stop.frametime))
            throw std::runtime_error("needs COLUMN ROW HEIGHT DOWN TURN SECONDS");
        // For the camera y is the height, so the map's north goes to z.
        stop.position.x = east * BlockSide;
        stop.position.z = north * BlockSide;
        auto& trips = camera.cameraTrips;
        // Lines that follow each other with the same number make up one trip: 1, 1, 2 gives a trip
        // of two stops and one of a single stop. Their order is the camera's way.
        if (trips.empty() || trips.back().id != id) trips.push_back({.id = id});
        trips.back().path.push_back(stop);
    }

    void FindPlaces()
    {
        // A letter that is drawn more than once ends up at its last place in this search, the
        // furthest north and then east.
        for (size_t row = 0; row < picture.size(); ++row)
            for (size_t column = 0; column < picture[row].size(); ++column)
                if (const auto place = places.find(picture[row][column]); place != places.end()) {
                    place->second.column = static_cast<int>(column);
                    place->second.row = static_cast<int>(row);
                }
        // The first row can speak for the others, because ReadLine has seen to it that they are
        // equally long. Make counts on the square, as it uses one width for both directions.
        if (picture[0].size() != picture.size()) throw std::runtime_error("1: the picture is no square");
        // Without a place, NearestTo would give a number that no entry in order has.
        if (places.empty()) throw std::runtime_error("1: there are no places");
        for (const auto& [letter, place] : places)
            if (place.row < 0) throw std::runtime_error(fmt::format("1: {} is not in the picture", letter));
    }

    const Place& PlaceOf(char letter) const
    {
        const auto place = places.find(letter);
        if (place == places.end()) throw std::runtime_error(fmt::format("1: there is no place {}", letter));
        return place->second;
    }

    // Of a place, or of a digit that roads go through.
    Vec2 MiddleOf(char letter) const
    {
        // Searches from the south and west and takes the first match, so a digit should be drawn
        // once. Digits have no Place to ask, hence the search in the picture.
        for (size_t row = 0; row < picture.size(); ++row)
            if (const size_t column = picture[row].find(letter); column != std::string::npos)
                return {(static_cast<float>(column) + 0.5f) * BlockSide, (static_cast<float>(row) + 0.5f) * BlockSide};
        throw std::runtime_error(fmt::format("1: {} is not in the picture", letter));
    }

    // Places and roads are on open ground.
    const Ground& GroundAt(int column, int row) const
    {
        const char letter = picture[static_cast<size_t>(row)][static_cast<size_t>(column)];
        // The ground table must have a '.', since a map has at least one place and the block under
        // it takes that ground.
        const auto ground = grounds.find(places.contains(letter) || std::isdigit(letter) ? '.' : letter);
        if (ground == grounds.end()) throw std::runtime_error(fmt::format("1: there is no ground {}", letter));
        return ground->second;
    }

    // Gives a position in order. Squared distances compare just like the real ones and save the
    // root. At equal distance the first wins, which is the place with the smaller letter: with
    // places in columns 0 and 4 of a row, column 2 goes to the earlier of them.
    static int NearestTo(const std::vector<const Place*>& order, float column, float row)
    {
        const auto distance = [&](const Place* place) {
            const float east = static_cast<float>(place->column) - column, north = static_cast<float>(place->row) - row;
            return east * east + north * north;
        };
        return static_cast<int>(std::ranges::min_element(order, {}, distance) - order.begin());
    }

    static void AddPlace(MapDataSet& map, const Place& place)
    {
        const int32_t id = place.Id();
        map._subarea.subarea[id] = static_cast<uint8_t>(place.area);
        // Places of the same area share this entry; writing it again changes nothing.
        map._subarea.areaDepictInfo[place.area].id = place.area;
        map._subarea.terDepictInfo[id] = {.id = id, ._name = place.name};
        if (!place.goods.empty()) map._resdisClient.info[id].growattrs = place.goods;
        if (place.kind != "city") return;
        Slot slot;
        for (int i = 0; i < BuildingPlaces; ++i) {
            // Steps of 30 degrees, beginning in the north: for a city with its middle at 224, 160
            // the first point is 224, 208. Each point keeps the direction that leads away from the
            // city.
            const float angle = 2 * 3.14159265f * static_cast<float>(i) / BuildingPlaces;
            const Vec2 outwards{std::sin(angle), std::cos(angle)};
            const Vec2 middle = place.Middle();
            slot.affiliatedBuilding[{static_cast<int32_t>(middle.x + outwards.x * BuildingDistance),
                                     static_cast<int32_t>(middle.y + outwards.y * BuildingDistance)}] = outwards;
        }
        // The same number as the city's Id(), as other kinds have returned above.
        map._map._slots[place.column | place.row << 14 | 1 << 28] = slot;
    }

    // Each territory's pixels, with a border where the next one begins, and beside it an outline for when it is chosen.
    // They are finer than the blocks: on the picture, territories meet in straight lines.
    static void AddPicture(MapDataSet& map, const std::vector<const Place*>& order, int width)
    {
        const auto toBlocks = [&](int pixel) {
            // From a pixel's middle to the scale of columns and rows, where a whole number is a
            // block's middle. With 16 blocks a side, pixel 32 gives 32.5 * 16 / 1024 - 0.5, about
            // 0.008: nearly the middle of block 0.
            return (static_cast<float>(pixel) + 0.5f) * static_cast<float>(width) / PictureSide - 0.5f;
        };
        // Worked out for the whole picture first, because the borders and outlines below also look
        // at pixels further on.
        std::vector<int> nearest;
        for (int y = 0; y < PictureSide; ++y)
            for (int x = 0; x < PictureSide; ++x)
                nearest.push_back(NearestTo(order, toBlocks(x), toBlocks(y)));
        const auto territory = [&](int x, int y) { return nearest[x + y * PictureSide]; };
        for (int y = 0; y < PictureSide; ++y)
            for (int x = 0; x < PictureSide; ++x) {
                const int own = territory(x, y);
                const auto differs = [&](int aside, int up) {
                    const int column = x + aside, row = y + up;
                    // Outside the picture counts as another territory, and also keeps territory()
                    // from reading past the ends of nearest.
                    return column < 0 || row < 0 || column >= PictureSide || row >= PictureSide ||
                           territory(column, row) != own;
                };
                constexpr int Wide = 4;
                // Looks west and south only, so where two territories meet just one of the two
                // pixels is marked and the line stays one pixel wide. The tests for 0 keep the
                // picture's own edge from becoming a border.
                const bool border = (x > 0 && differs(-1, 0)) || (y > 0 && differs(0, -1));
                // Reaches four pixels in from the territory's edge, and along the picture's edge
                // too. Where both apply, border wins over outline.
                const bool outline = differs(-Wide, 0) || differs(Wide, 0) || differs(0, -Wide) || differs(0, Wide);
                const int kind = border ? 1 : outline ? 2 : 0;
                // Packed like a place's id, with the pixel's kind on top: x 5, y 1 in an outline
                // is 5 + 16384 + 536870912 = 536887301.
                map._subarea.cuts[order[own]->Id()].terList.push_back(x | y << 14 | kind << 28);
            }
    }

    // Not a copy: the caller's table must live as long as this object.
    const std::map<char, Ground>& grounds;
    std::vector<std::string> picture; // by row, from the south
    std::map<char, Place> places;
    std::vector<std::string> roads; // the letters along each
    Decorations decorations;
    CameraTrip camera;
};

}

// A folder without the table gives an empty one, which MakeMaps and AddTiles take as nothing to
// do.
static std::map<char, Ground> ReadGrounds(const fs::path& folder)
{
    const fs::path ground = folder / "maps/ground.csv";
    return fs::exists(ground) ? ReadGround(ground) : std::map<char, Ground>();
}

static std::string MakeMap(const fs::path& folder, const std::string& name, const std::map<char, Ground>& grounds)
{
    const std::string text = ReadFile(folder / "maps" / (name + ".txt"));
    return Zip({{name + ".bytes", Bytes(MapText(text, grounds).Make())}});
}

std::string MakeMap(const fs::path& folder, const std::string& name)
{
    // Reads the table again for this one map. Without a table, the map's first block throws.
    return MakeMap(folder, name, ReadGrounds(folder));
}

void AddTiles(const fs::path& folder, Bundles& bundles)
{
    if (const auto grounds = ReadGrounds(folder); !grounds.empty()) bundles["map"]["tiles.bytes"] = MakeTiles(grounds);
}

Files MakeMaps(const fs::path& folder, Bundles& bundles, Faults& faults)
{
    Files maps;
    const auto grounds = ReadGrounds(folder);
    // Also makes sure that there is a folder maps/ to go through, since the table was read from
    // it.
    if (grounds.empty()) return maps;
    AddTiles(folder, bundles);
    for (const auto& entry : fs::directory_iterator(folder / "maps")) {
        if (entry.path().extension() != ".txt") continue;
        const std::string name = entry.path().stem();
        // A map with a fault is left out of the result, and the others are still made.
        try {
            maps[name] = MakeMap(folder, name, grounds);
        } catch (const std::exception& wrong) {
            faults.Add("maps/" + name + ".txt", wrong.what());
        }
    }
    return maps;
}

void WriteMaps(const Files& maps, const fs::path& out)
{
    // One version covers all maps together, so a change in one gives them all a new folder. It is
    // read from seven hexadecimal digits, at most 268435455, which fits a signed number of 32
    // bits.
    std::string all;
    for (const auto& [name, archive] : maps)
        all += archive;
    // A number that clients compare with the one that they have.
    const std::string version = std::to_string(std::stoul(VersionOf(all).substr(0, 7), nullptr, 16));
    for (const auto& [name, archive] : maps)
        if (!engine::Files::Write(out / "maps" / version / (name + ".zip"), archive))
            throw std::runtime_error("can't write the map " + name);
    // With no maps nothing has been written, and the folder may not exist; going through it would
    // throw.
    if (!fs::exists(out / "maps")) return;
    // Earlier versions go once the new one is complete. A failed write throws before this and
    // leaves them.
    for (const auto& entry : fs::directory_iterator(out / "maps"))
        if (entry.path().filename() != version) fs::remove_all(entry.path());
}

}
