/*
 * Runs the client's localization and its battlefield loading against content that the fixture
 * publishes. A test changes `texts` or `files` first, then calls Load(), and then looks texts up
 * through Localization or starts a load and runs frames until its callback has come.
 * BattlefieldTest adds two maps with their text archives, and its LoadBattle also presses the
 * button of a message box that comes up. Caching is judged by the number of entries in
 * Downloads(), so `asked` is emptied before the part that counts.
 */
#include "client/core/ConfigSets.h"
#include "tests/core/LoadingTest.h"

TEST_F(LoadingTest, ResolvesTextsAsTheServersSendThem)
{
    // ECHO repeats its parameter eight times, for the growing text below. The last two rows are
    // the two forms of an error text: GetErrMsg(5) finds err_description_5, and GetErrMsg(7) finds
    // 100007, which is 100000 + 7.
    texts["txt_client_en.csv"] = "NAME,The River\n"
                                 "ATTACK,{0} attacks {1}\n"
                                 "ECHO,{0}{0}{0}{0}{0}{0}{0}{0}\n"
                                 "ARMYTYPE_CITY,City\n"
                                 "BIG_CITY,Large City\n"
                                 "message_msg_m_di2,You are #{0}\n"
                                 "err_description_5,No room\n"
                                 "100007,Too late\n";
    Publish();
    ASSERT_TRUE(Load());
    // 100000 arrays inside each other: a parser that recurses for each bracket could run out of
    // stack. The text has to come back as it was.
    const std::string endless =
        R"(@@{"mainKey":"##ATTACK","parameters":[)" + std::string(100000, '[') + std::string(100000, ']') + "]}";
    // Filled in, this would grow from about 10000 to 80000 characters, so it is expected back
    // unfilled.
    const std::string growing = R"(@@{"mainKey":"##ECHO","parameters":[")" + std::string(10000, 'a') + R"("]})";
    // Pairs of what is received and what is shown. Whatever can't be resolved is shown as it came.
    // Ordinals follow English, so 3 gives 3rd but 12 gives 12th. In the last row the placeholders
    // belong to the parameters, and they stay as they are: a filled-in value is not searched
    // again. The order matters, because the city row is used again below as received[6].
    const std::pair<std::string, std::string> received[] = {
        {"plain, with {0}", "plain, with {0}"},
        {"##NAME", "The River"},
        {"##MISSING", "##MISSING"},
        {R"(@@{"mainKey":"##ATTACK","parameters":[]})", "{0} attacks {1}"},
        {R"(@@{"mainKey":"##ATTACK","parameters":["##NAME",1.5]})", "The River attacks 1.5"},
        {R"(@@{"mainKey":"##ATTACK","parameters":["Bo","@@{\"mainKey\":\"##NAME\",\"parameters\":[]}"]})",
         "Bo attacks The River"},
        // A city that its owner has named.
        {R"(@@{"mainKey":"##ATTACK","parameters":["##BIG_CITY","Springfield"]})", "Springfield"},
        {R"(@@{"mainKey":"##message_msg_m_di2","parameters":[3]})", "You are 3rd"},
        {R"(@@{"mainKey":"##message_msg_m_di2","parameters":["12"]})", "You are 12th"},
        {R"(@@{"mainKey":"##message_msg_m_di2","parameters":[-1]})", "You are -1st"},
        // Anybody can write such a thing in the chat.
        {"@@{", "@@{"},
        {"@@[]", "@@[]"},
        {R"(@@{"mainKey":"#","parameters":[]})", R"(@@{"mainKey":"#","parameters":[]})"},
        {R"(@@{"mainKey":"##NAME"})", R"(@@{"mainKey":"##NAME"})"},
        {R"(@@{"mainKey":"##ATTACK","parameters":["##MISSING"]})",
         R"(@@{"mainKey":"##ATTACK","parameters":["##MISSING"]})"},
        {endless, endless},
        {growing, growing},
        {R"(@@{"mainKey":"##ATTACK","parameters":["{1}{1}","{0}"]})", "{1}{1} attacks {0}"},
    };
    for (const auto& [text, shown] : received)
        EXPECT_EQ(Localization::TryParse(text), shown);
    TakeFailures();

    // With this set, the name that the owner gave no longer replaces the whole sentence, and the
    // template is filled as usual. The setting outlasts the call, so it is put back.
    Localization::SetTryParseConfigNoOne(true);
    EXPECT_EQ(Localization::TryParse(received[6].first), "Large City attacks Springfield");
    Localization::SetTryParseConfigNoOne(false);
    EXPECT_EQ(Localization::GetErrMsg(5), "No room");
    EXPECT_EQ(Localization::GetErrMsg(7), "Too late");
}

TEST_F(LoadingTest, FindsTheTextsOfAnotherLanguageOnTheDevice)
{
    ASSERT_TRUE(Load());
    std::string key;
    // The lookup goes backwards, from the shown English text to its key, which comes out through
    // the second argument, and from there to the Chinese text.
    EXPECT_EQ(Localization::GetChineseValue("Hello\nthere", key), "你好");
    EXPECT_EQ(key, "HELLO");

    Localization::SetCurLanguage(Language::cn);
    Localization::Instance()->DoBeforeRelogin();
    EXPECT_EQ(Localization::Get("HELLO"), "你好");
    // Both languages are on the device by now, so loading in the other one must not cost a
    // download.
    ASSERT_TRUE(Load());
    EXPECT_THAT(Downloads(), IsEmpty());
}

class BattlefieldTest : public LoadingTest {
protected:
    // Everything is put in place before Load(), which ends the set-up. The widths 100 and 200 tell
    // the two maps apart. The English rows have a ## before the key and end in \r\n while the
    // Chinese ones do neither, and both must be found under PLACE_1 or PLACE_2.
    void SetUp() override
    {
        LoadingTest::SetUp();
        for (const auto& [id, name] : {std::pair(1, "river"), std::pair(2, "hill")}) {
            MapDataSet map;
            map._version = 3;
            map._map._width = id * 100;
            files[fmt::format("/maps/7/{}.zip", name)] = content::Zip({{fmt::format("{}.bytes", name), Bytes(map)}});
            files[fmt::format("/{}/localization.zip", name)] =
                content::Zip({{fmt::format("txt_{}_en.csv", name), fmt::format("##PLACE_{},At the {}\r\n", id, name)},
                              {fmt::format("txt_{}_cn.csv", name), fmt::format("PLACE_{},地方{}\n", id, id)},
                              // Nobody vouches for this archive: it must not take the place of the client's own files.
                              {"configsets.dat", "no tables"},
                              {"txt_client_en.csv", "HELLO,Go away\n"},
                              {"../txt_escaped.csv", "out of the folder"}});
            mapUrls[id] = Share(MapUrl{._url = root + "/" + name, .version = 4});
        }
        ASSERT_TRUE(Load());
    }
    // Loads one battlefield to its end and returns what the callback was told, or false if it did
    // not come in time. Emptying both lists first makes Downloads() and `messages` speak of this
    // load alone.
    bool LoadBattle(int32_t id)
    {
        asked.clear();
        messages.clear();
        std::optional<bool> loaded;
        ResourceLoader::LoadBattleAssets(root + "/maps/7/", id, [&](bool success) { loaded = success; });
        EXPECT_TRUE(Wait([&] {
            // `pressed` is emptied before the handler runs, so that a handler which brings up
            // another box can store a new one.
            if (pressed) std::exchange(pressed, {})();
            return loaded.has_value();
        }));
        return loaded.value_or(false);
    }
};

TEST_F(BattlefieldTest, EachMapIsLoadedOnceWithItsTexts)
{
    for (const bool again : {false, true}) {
        for (const int32_t id : {1, 2}) {
            ASSERT_TRUE(LoadBattle(id));
            EXPECT_EQ(ResourceLoader::MapData()->_map._width, id * 100);
            EXPECT_EQ(Localization::Get(fmt::format("PLACE_{}", id)), id == 1 ? "At the river" : "At the hill");
            // The load does not wait for the Chinese texts, so some frames are run before they are
            // looked up.
            Frames(0.1);
            std::string key;
            EXPECT_EQ(Localization::GetChineseValue("At the river", key), "地方1");
            // In the first round a map costs two downloads, its own archive and its texts. After
            // the restart both come from the device.
            EXPECT_EQ(Downloads().size(), again ? 0u : 2u);
        }
        // The client starts again.
        Scene::Clear();
        ASSERT_TRUE(Load());
        // Both archives held a txt_client_en.csv with another HELLO. Had it been unpacked over the
        // client's file, it would show after this restart.
        EXPECT_EQ(Localization::Get("HELLO"), "Hello\nthere");
    }
}

TEST_F(BattlefieldTest, WhoeverWantsTheSameTextsWaitsForThem)
{
    asked.clear();
    const auto& battlefields = Config<TBattlefield>();
    int ready = 0;
    // Both calls are made before a frame runs, so the second finds the first still loading. Two
    // archives for two callers must make two downloads, not four, and both callbacks must run.
    for (int i = 0; i < 2; i++)
        Localization::Instance()->LoadMaps({battlefields.Get(1), battlefields.Get(2)}, [&] {
            ready++;
            EXPECT_EQ(Localization::Get("PLACE_2"), "At the hill");
        });
    ASSERT_TRUE(Wait([&] { return ready == 2; }));
    EXPECT_EQ(Downloads().size(), 2u);
}

TEST_F(BattlefieldTest, WhoeverAskedHearsThatItFailed)
{
    struct Fault {
        const char* message;
        int32_t battlefield;
        std::string map;
    };
    const std::string whole = files["/maps/7/river.zip"];
    std::string wrongBit = whole;
    // The name ends six bytes after the find, so this flips a bit four bytes beyond it and leaves
    // the archive's directory at the end readable.
    wrongBit[wrongBit.find(".bytes") + 10] ^= 1;
    // Battlefield 9 is not among the two that exist. Half an archive lacks the directory at its
    // end. The last one is a sound archive without the map in it.
    for (const Fault& fault : {Fault{"ResourceLoader_Battle_Not_Exist", 9, whole},
                               Fault{"ResourceLoader_Unzip_Map_Error", 1, whole.substr(0, whole.size() / 2)},
                               Fault{"ResourceLoader_Unzip_Map_Error", 1, wrongBit},
                               Fault{"ResourceLoader_Bad_Cached_Map_Data", 1, content::Zip({{"readme", ""}})}}) {
        files["/maps/7/river.zip"] = fault.map;
        EXPECT_FALSE(LoadBattle(fault.battlefield));
        EXPECT_THAT(messages, ElementsAre(fault.message));
    }
    TakeFailures();
    files["/maps/7/river.zip"] = whole;
    // The failed loads must leave nothing behind that stands in the way of a good one.
    EXPECT_TRUE(LoadBattle(1));
}

TEST_F(BattlefieldTest, TextsThatDidNotComeAreAskedForAgain)
{
    // LoadBattle can't be used here: it would press the button before the good archive is back.
    // The order is to wait for the box, restore the file and then press.
    const std::string whole = std::exchange(files["/river/localization.zip"], "cut off");
    std::optional<bool> loaded;
    ResourceLoader::LoadBattleAssets(root + "/maps/7/", 1, [&](bool success) { loaded = success; });
    ASSERT_TRUE(Wait([&] { return bool(pressed); }));
    files["/river/localization.zip"] = whole;
    pressed();
    ASSERT_TRUE(Wait([&] { return loaded.has_value(); }));
    EXPECT_TRUE(*loaded);
    TakeFailures(); // the Chinese texts, which nobody waits for, can have failed somewhat later
}
