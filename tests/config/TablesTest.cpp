/*
 * Checks how config tables and map records are read from bytes and written again. List tables are
 * built by hand with AddRow, which can cut a row short or lengthen it, and loaded with Read. The
 * map table and the map data set are filled as objects, marshalled whole and read back, and the
 * end of the stream shows that nothing was left over.
 */
#include "config/tables/army.h"
#include "config/tables/map.h"
#include "config/tables/terrain.h"
#include "config/tables/territory.h"

#include <gtest/gtest.h>

using namespace qv;
using qvio::OctetsStream;

namespace {

// Writes at most the first bytes of the row, then more behind them, as one block. A cut row stands
// for an older file that lacks the later fields, a lengthened one for a newer file with fields
// unknown here. Reading must go on at the next block in both cases.
template <class Row>
void AddRow(OctetsStream& os, const Row& row, size_t bytes = SIZE_MAX, const std::string& more = "")
{
    const qvio::Octets whole = qvio::ToBytes(row);
    // The limit is capped at the row's size, so the default of SIZE_MAX sends all of it.
    std::vector<uint8_t> sent(whole.Data(), whole.Data() + std::min<size_t>(bytes, whole.Size()));
    sent.insert(sent.end(), more.begin(), more.end());
    os.Marshal(qvio::ByteView(sent));
}

template <class Table>
Table Read(const OctetsStream& os)
{
    Table table;
    OctetsStream in(os.Written());
    table.Unmarshal(in);
    return table;
}

}

TEST(ListTable, KeepsTheRowsOfOlderAndNewerFiles)
{
    OctetsStream os;
    os.Marshal(int32_t(3));
    // Four bytes for the id, one for the length of the text and eight for its four letters at two
    // bytes each.
    AddRow(os, TerrainDecoration{.id = 7, ._decName = "tree"}, 4 + 1 + 8); // ends behind decName
    AddRow(os, TerrainDecoration{.id = 3, ._decName = "rock", ._decPath = "a"}, SIZE_MAX, "more");
    AddRow(os, TerrainDecoration{.id = 5});
    const auto table = Read<TTerrainDecoration>(os);

    EXPECT_EQ(table.at(0)->decName(), "tree");
    EXPECT_EQ(table.at(0)->decPath(), ""); // not the default
    EXPECT_EQ(table.Get(3)->decPath(), "a");
    // A position counts from 0 in file order, while Get goes by id: the third row is the one with
    // id 5. Either gives null when there is no such row.
    EXPECT_EQ(table.at(2), table.Get(5));
    EXPECT_EQ(table.at(-1), nullptr);
    EXPECT_EQ(table.at(3), nullptr);
    EXPECT_EQ(table.Get(4), nullptr);
}

TEST(ListTable, FindsRowsByAllFieldsOfTheirKey)
{
    OctetsStream os;
    os.Marshal(int32_t(2));
    AddRow(os, MapDataEditor{._mapId = "m1", .terId = 5, .cityRule = 8});
    AddRow(os, MapDataEditor{._mapId = "m1", .terId = 6});
    const auto table = Read<TMapDataEditor>(os);
    // Both parts of the key have to match, and the text is compared with regard to case.
    EXPECT_EQ(table.Get("m1", 5)->cityRule, 8);
    EXPECT_EQ(table.Get("M1", 5), nullptr);
    EXPECT_EQ(table.Get("m1", 7), nullptr);
}

TEST(ListTable, RefusesDoubledKeysAndPromisedRows)
{
    OctetsStream doubled;
    doubled.Marshal(int32_t(2));
    AddRow(doubled, MapTerrainEffect{.pathType = 1, .terrainType = 2});
    // Path type and terrain type make up the key, so another speed doesn't make this a different
    // row.
    AddRow(doubled, MapTerrainEffect{.pathType = 1, .terrainType = 2, .speed = 5});
    EXPECT_THROW(Read<TMapTerrainEffect>(doubled), qvio::MarshalException);

    OctetsStream cut;
    // The count promises rows that don't follow; the read must end in an exception.
    cut.Marshal(INT32_MAX);
    EXPECT_THROW(Read<TMapTerrainEffect>(cut), qvio::MarshalException);
}

TEST(MapTable, GoesByTheKeyInFrontOfTheRow)
{
    TCombatArmyType sent;
    // The key and the row's id differ on purpose: the row must be found under 101, not 7.
    sent.armyTypeMap[101] = {.id = 7, .cmdNormal = {3, 1, 2}};
    const qvio::Octets bytes = qvio::ToBytes(sent);
    OctetsStream in(bytes.View());
    TCombatArmyType received;
    received.Unmarshal(in);
    EXPECT_TRUE(in.Eos());
    EXPECT_EQ(received.armyTypeMap.at(101).cmdNormal, (std::vector<int32_t>{3, 1, 2}));
}

TEST(MapDataSet, ComesBackFromItsBytes)
{
    MapDataSet map;
    map._version = 1234;
    map._map._width = 1;
    map._map._cells = {{4, 2}};
    map._map._ters = {-1};
    map._map._slots[1 << 28].affiliatedBuilding[{2, 3}] = {0, -1};
    map._subarea.terDepictInfo[7].belong = 11;
    map._subarea.cuts[7].terList = {5, 6};
    map._road.pathMap[{7, 8}].v2List = {{1, 2}, {3, 4}};
    map._decorations.activeDecos = {{.modelId = 9, .paramMap = {{"speed", "2"}}}};
    map._camTrip.cameraTrips = {{.id = 1, .path = {{.frametime = 2}}}};
    const qvio::Octets bytes = qvio::ToBytes(map);

    MapDataSet received;
    OctetsStream in(bytes.View());
    received.Unmarshal(in);
    EXPECT_TRUE(in.Eos());
    // Comparing bytes covers the written fields at once, without a comparison for each type. The
    // two checks below look at single values deep inside.
    EXPECT_EQ(qvio::ToBytes(received), bytes);
    EXPECT_EQ(received._map._slots.at(1 << 28).affiliatedBuilding.at({2, 3}).y, -1);
    EXPECT_EQ(received._decorations.activeDecos[0].paramMap.at("speed"), "2");
}

TEST(MapRecords, HaveNothingAroundTheirFields)
{
    const std::vector<uint8_t> nothing(34);
    EXPECT_EQ(qvio::ToBytes(MapDataSet()), qvio::Octets(nothing));

    ConnectInfo roads;
    roads._cityPathBeanMap[3]._cityOutPath = {{.v2List = {{1, 0}, {0, 1}}}};
    // Written out by hand because a round trip wouldn't notice a header or size that both writing
    // and reading put around a record.
    const std::vector<uint8_t> oneCity = {1, 0, 0, 0, 3, 1,    2,    0x3F, 0x80, 0, 0, 0, 0, 0,
                                          0, 0, 0, 0, 0, 0x3F, 0x80, 0,    0,    0, 0, 0, 0};
    EXPECT_EQ(qvio::ToBytes(roads), qvio::Octets(oneCity));
}

TEST(ConnectInfo, TellsPairsApartByTheirBits)
{
    ConnectInfo roads;
    // Zero and minus zero are equal as floats but have different bits, so they make two keys.
    roads.cityPath[{0.0f, 1}] = {};
    roads.cityPath[{-0.0f, 1}] = {};
    EXPECT_EQ(roads.cityPath.size(), 2u);
    // The doubled pair is kept once; the reversed pair is another one.
    roads._connects = {{1, 2}, {1, 2}, {2, 1}};
    EXPECT_EQ(roads._connects.size(), 2u);
}
