/*
 * Turns written tables, maps and texts into the client's data and reads the results back. Tables
 * and maps are unmarshalled into the types that the client's config and protocol use, so a
 * difference between writer and reader shows as a wrong field. Mistakes gather in the fixture's
 * faults, each with its file and line.
 */
#include "tools/content/Data.h"
#include "config/tables/battlefield.h"
#include "config/tables/gang.h"
#include "config/tables/map.h"
#include "config/tables/terrain.h"
#include "engine/assets/Bundle.h"
#include "engine/files/Files.h"
#include "tools/content/Maps.h"

#include <gmock/gmock.h>

#include <unistd.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class DataTest : public testing::Test {
protected:
    ~DataTest() override { std::filesystem::remove_all(folder); }
    void Write(const char* file, std::string_view text) const { engine::Files::Write(folder / file, text); }

    // Fills a new T from the bytes, which have to be in the order that T's own Unmarshal reads.
    template <class T>
    static T Read(const std::string& bytes)
    {
        T object;
        qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        object.Unmarshal(os);
        return object;
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("data-" + std::to_string(getpid()));
    content::Faults faults;
};

}

TEST_F(DataTest, RowsComeFromTheirLines)
{
    // Inside quotes a comma is kept and a doubled quote stands for one. Lines may end in either
    // way, and row 8 stops early: the fields it leaves out, like weight, which has no column at
    // all, keep their defaults.
    Write("tables/tbattlefield.csv", "id,name,level,areaSwitch\n"
                                     "7,\"The \"\"big\"\" one\",\"1,99\",true\r\n"
                                     "8,Other\n");
    Write("tables/tgangduty.csv", "key,name\n3,Leader\n");
    const auto files = content::MakeConfig(folder, faults);
    ASSERT_THAT(faults.All(), IsEmpty());
    const auto battlefields = Read<qv::TBattlefield>(files.at("tbattlefield"));
    EXPECT_EQ(battlefields.Get(7)->_name, "The \"big\" one");
    EXPECT_EQ(battlefields.Get(7)->_level, "1,99");
    EXPECT_TRUE(battlefields.Get(7)->areaSwitch);
    EXPECT_EQ(battlefields.Get(8)->weight, 10) << "a default";
    EXPECT_EQ(Read<qv::TGangDuty>(files.at("tgangduty")).duties.at(3), "Leader");
}

TEST_F(DataTest, MistakesAreToldWithTheirLine)
{
    Write("tables/tbattlefield.csv", "id,nme\n1,\n2,x\nseven,\n");
    Write("tables/tinit_g_config.csv", "battlefieldId\n1\n1\n");
    Write("tables/nothing.csv", "id\n");
    content::MakeConfig(folder, faults);
    EXPECT_THAT(faults.All(), testing::UnorderedElementsAre("tables/tbattlefield.csv:2: Battlefield has no field nme",
                                                            "tables/tbattlefield.csv:3: Battlefield has no field nme",
                                                            "tables/tbattlefield.csv:4: no number of that size: seven",
                                                            "tables/tinit_g_config.csv:1: TInitGConfig: a doubled key",
                                                            "tables/nothing.csv:1: there is no such config table"));
}

TEST_F(DataTest, AMapIsWhatItsPictureShows)
{
    Write("maps/ground.csv", "letter,id,model,passable\n.,1,Ter_caodi_01,2\n~,5,Ter_sea,6\n");
    // The lines before the picture name its letters and join them by a road. The picture has north
    // at the top, while cells are counted from the south west, so cells[0] is the ground under B
    // and cells[4] the ~ in the middle.
    Write("maps/ford.txt", "A city 1 North\nB resource 2 South 4=100\nroad A B\n"
                           "..A\n"
                           "~~~\n"
                           "B..\n");
    Write("maps/broken.txt", "A city 1 North\nA.\n...\n");
    content::Bundles bundles;
    const auto maps = content::MakeMaps(folder, bundles, faults);
    EXPECT_THAT(faults.All(), ElementsAre("maps/broken.txt:3: the rows differ in length"));
    EXPECT_EQ(Read<qv::TerrainTileSet>(bundles["map"]["tiles.bytes"])._tiles.at(5).__name, "Ter_sea");

    const auto archive = engine::Bundle::Open(maps.at("ford"));
    const auto map = Read<qv::MapDataSet>(archive->Get<engine::TextAsset>("ford.bytes")->bytes);
    ASSERT_EQ(map._map._cells.size(), 9u);
    EXPECT_EQ(map._map._cells[0]._mid, 1) << "the south west comes first";
    EXPECT_EQ(map._map._cells[4]._mid, 5);
    // A stands in column 2 and row 2, counted from zero in the south west, with the row or column
    // shifted by 14 bits; B stands at 0, 0 and so has the key 0.
    const int32_t city = 2 | 2 << 14 | 1 << 28, oil = 0;
    EXPECT_THAT(map._map._keyPoints, ElementsAre(city, oil));
    EXPECT_EQ(map._resdisClient.info.at(oil).growattrs[0].total, 100);
    EXPECT_EQ(map._road.pathMap.at({city, oil}).v2List[0].x, 160);
    EXPECT_EQ(map._map._slots.at(city).affiliatedBuilding.size(), 12u);
}

// A server's own texts may lack them.
TEST_F(DataTest, WhatTheClientNamesComesWithItInEachLanguage)
{
    Write("texts/core.csv", "OK,OK\nNO,No, thanks\n");
    // Texts of core.csv all go along; of these, only what the client's code names does. TYPE_{}
    // matches TYPE_2, and OF_A_DESIGN is left out. French has no file and falls back to the first
    // language, as does whatever German lacks.
    Write("texts/other.csv", "ADD,Add\\nit\nTYPE_2,Two\nOF_A_DESIGN,Design\n");
    Write("texts/ge/core.csv", "NO,\"Nein, danke\"\n");
    Write("client/Panel.cpp", R"(Get("ADD"), Get(fmt::format("TYPE_{}", type)))");
    const auto files = content::MakeCoreTexts(folder, folder / "client");
    EXPECT_EQ(files.at("txt_core_fr.csv"), "ADD,Add it\nNO,No, thanks\nOK,OK\nTYPE_2,Two\n");
    EXPECT_EQ(files.at("txt_core_ge.csv"), "ADD,Add it\nNO,Nein, danke\nOK,OK\nTYPE_2,Two\n");
}
