#include "tests/core/LoadingTest.h"

#include "client/core/Archive.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ExpansionFile.h"
#include "engine/device/Device.h"

TEST_F(LoadingTest, BringsEverythingOnceAndThenOnlyWhatChanged)
{
    ASSERT_TRUE(Load()) << messages[0];
    EXPECT_EQ(Preferences::GetInt("IsLoadAllBundles"), 1);
    EXPECT_EQ(Config<TBattlefield>().Get(1)->name(), "##RIVER");
    EXPECT_EQ(Localization::Get("HELLO"), "Hello\nthere");
    EXPECT_EQ(Localization::Get("DATA"), "data, with a comma");
    EXPECT_EQ(ResourceLoader::LoadFromKernelBundle<TextAsset>("Map", "tiles.bytes")->bytes, "tiles");
    EXPECT_THAT(packages, ElementsAre("基础包"));
    EXPECT_EQ(Downloads().size(), 4u);

    // The client starts again.
    Scene::Clear();
    ASSERT_TRUE(Load()) << messages[0];
    EXPECT_THAT(Downloads(), IsEmpty());
    EXPECT_TRUE(Config<TBattlefield>().Get(2));

    bundles["map"]["tiles.bytes"] = "new tiles";
    texts["txt_client_en.csv"] = "HELLO,Hi\n";
    Publish();
    ASSERT_TRUE(Load()) << messages[0];
    EXPECT_THAT(Downloads(), ElementsAre("/data/" + urls->_translateFolder, "/Android/map"));
    EXPECT_EQ(ResourceLoader::GetSharedBattleAsset<TextAsset>("Tiles.bytes")->bytes, "new tiles");
    EXPECT_EQ(Localization::Get("HELLO"), "Hi");
}

TEST_F(LoadingTest, DownloadsOnlyWhatTheClientDidNotBringAlong)
{
    std::filesystem::copy(folder / "published", folder / "brought", std::filesystem::copy_options::recursive);
    ResourceLoader::StreamFolder = (folder / "brought").string();
    ResourceLoader::InitAssetRoot("3@" + root + "/");
    bundles["map"]["tiles.bytes"] = "newer";
    Publish();
    EXPECT_FALSE(Load());
    EXPECT_THAT(messages, ElementsAre("ResourceLoader_New_Update"));
    EXPECT_THAT(asked, Not(Contains(HasSubstr("PackageSize"))));
    EXPECT_EQ(ResourceLoader::GetSharedBattleAsset<TextAsset>("tiles.bytes")->bytes, "tiles");

    asked.clear();
    messages.clear();
    pressed();
    EXPECT_TRUE(WaitForEnd());
    EXPECT_THAT(Downloads(), ElementsAre("/Android/map"));
    EXPECT_EQ(ResourceLoader::GetSharedBattleAsset<TextAsset>("tiles.bytes")->bytes, "newer");
}

TEST_F(LoadingTest, TakesWhatTheStoreDelivered)
{
    content::Files delivered{{"__MACOSX/x", ""}};
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder / "published")) {
        if (!file.is_regular_file()) continue;
        const std::string bytes = *Files::Read(file);
        std::string name = "Android/" + std::filesystem::relative(file, folder / "published").string();
        // Such a package holds no Chinese names.
        if (name.ends_with("基础包")) name = "Android/Skein/" + content::VersionOf(bytes);
        delivered[name] = bytes;
    }
    const auto store = folder / "com.game";
    ExpansionFile::Folder = store.string();
    Files::Write(store / "main.9.com.game.obb", "old");
    Files::Write(store / "main.12.com.game.obb", content::Zip(delivered));
    Files::Write(store / "main.13.com.other.obb", "of another game");
    ResourceLoader::InitAssetRoot("3@" + root + "/");
    EXPECT_FALSE(Load());
    EXPECT_THAT(messages, ElementsAre("ResourceLoader_New_Update"));
    EXPECT_FALSE(std::filesystem::exists(store / "main.12.com.game.obb"));
    EXPECT_FALSE(std::filesystem::exists(store / "__MACOSX"));

    asked.clear();
    messages.clear();
    pressed();
    EXPECT_TRUE(WaitForEnd());
    EXPECT_THAT(Downloads(), IsEmpty());
    EXPECT_THAT(TakeFailures(), testing::SizeIs(1)); // the old file is no archive
    ExpansionFile::Folder.clear();
}

// Every fault ends in a box, whose button brings the player in once the fault is gone.
TEST_F(LoadingTest, TellsWhatIsWrongAndTriesAgain)
{
    struct Fault {
        const char* message;
        std::function<void()> make;
    };
    const auto configFile = [this]() -> std::string& { return files["/data/" + urls->_dataFolder]; };
    const auto textFile = [this]() -> std::string& { return files["/data/" + urls->_translateFolder]; };
    const Fault faults[] = {
        {"ConnectError_DownloadTranslateErr", [&] { files.erase("/data/" + urls->_translateFolder); }},
        {"ConnectError_TranslateMd5Err", [&] { textFile().resize(textFile().size() / 2); }},
        {"ConnectError_UnzipTranslateErr", [&] { urls->_translateFolder = PutPacked("no archive", "texts"); }},
        {"ResourceLoader_cache_Config_Error",
         [&] { std::filesystem::create_directories(folder / "txt_data_en.csv" / "in the way"); }},
        {"ConnectError_DownloadConfigErr", [&] { files.erase("/data/" + urls->_dataFolder); }},
        {"ConnectError_ConfigMd5Err", [&] { configFile()[40] ^= 1; }},
        {"ConnectError_ConfigParseErr",
         [&] {
             TBattlefield doubled;
             doubled._data = {{.id = 1}, {.id = 1}};
             config["tbattlefield"] = Bytes(doubled);
             Publish();
         }},
        {"ResourceLoader_cache_Config_Error",
         [&] { std::filesystem::create_directories(folder / "configsets.dat" / "in the way"); }},
        {"ConnectError_DownloadMapTransErr",
         [&] {
             answers.On<AllMapVersionReq>([](const auto&, standin::Peer& client) { client.Send<DataURLRep>({}); });
         }},
        {"ResourceLoader_Updating_Error", [&] { files.erase("/Android/map"); }},
        {"ResourceLoader_Updating_Error",
         [&] {
             files["/Android/Skein/Skein"] = content::Zip({{"damaged", ""}});
         }},
    };
    const auto goodTexts = texts, goodConfig = config;
    for (const Fault& fault : faults) {
        SCOPED_TRACE(fault.message);
        Scene::Clear();
        std::filesystem::remove_all(folder);
        Preferences::Clear();
        fault.make();
        EXPECT_FALSE(Load());
        EXPECT_THAT(messages, ElementsAre(fault.message));
        EXPECT_EQ(title, "ERROR");
        TakeFailures();

        std::filesystem::remove_all(folder / "configsets.dat");
        std::filesystem::remove_all(folder / "txt_data_en.csv");
        answers.On<AllMapVersionReq>([](const auto&, standin::Peer& client) { client.Send<AllMapVersionRep>({}); });
        texts = goodTexts;
        config = goodConfig;
        const auto asked = urls;
        Publish();
        *asked = *urls;
        messages.clear();
        pressed();
        EXPECT_TRUE(WaitForEnd());
        EXPECT_TRUE(Config<TBattlefield>().Get(2));
    }
}

// The player's device went off while the file was written, or is full.
TEST_F(LoadingTest, TakesNoCutConfigForTheWholeOne)
{
    ASSERT_TRUE(Load());
    const std::string whole = *Files::Read(folder / "configsets.dat");
    for (const size_t left : {size_t{0}, size_t{100}, whole.size() / 2, whole.size() - 3}) {
        Scene::Clear();
        Files::Write(folder / "configsets.dat", whole.substr(0, left));
        ASSERT_TRUE(Load());
        EXPECT_THAT(TakeFailures(), testing::SizeIs(1));
        EXPECT_THAT(Downloads(), ElementsAre("/data/" + urls->_dataFolder)) << left;
        EXPECT_TRUE(Config<TBattlefield>().Get(2));
    }
}

TEST_F(LoadingTest, UnpacksNoMoreTextsThanThereCanBe)
{
    const std::string half(33 << 20, ' ');
    const std::string small = content::Zip({{"txt_a.csv", "A,a\n"}}),
                      large = content::Zip({{"txt_a.csv", half}, {"txt_b.csv", half}});
    EXPECT_EQ(Utils::UnpackTexts(small, folder), Utils::Unpacked::Whole);
    EXPECT_EQ(Utils::UnpackTexts(large, folder), Utils::Unpacked::Damaged);
    EXPECT_EQ(Files::Read(folder / "txt_a.csv"), "A,a\n");
    EXPECT_EQ(TakeFailures().size(), 1);
}

TEST_F(LoadingTest, MovesToTheOtherHostAfterTheUsualOneFailed)
{
    GameSwitches::Set("{\"cdn\":\"" + root + "\"}");
    urls->_urlPrefix = "http://127.0.0.1:9/data";
    Files::Write(folder / "txt_client_en.csv", "");
    Files::Write(folder / "txt_data_en.csv", "");
    Preferences::SetText("LanguageConfigVersion", urls->_translateFolder.substr(0, 32));
    EXPECT_FALSE(Load());
    EXPECT_THAT(messages, ElementsAre("ConnectError_DownloadConfigErr"));
    TakeFailures();
    messages.clear();
    pressed();
    EXPECT_TRUE(WaitForEnd());
}

TEST_F(LoadingTest, ForgetsEverythingButAPaidOrder)
{
    ASSERT_TRUE(Load());
    const auto orders = Files::DataFolder() / "orders";
    Files::Write(orders, "receipt");
    Preferences::SetInt("hdFlag", 0);
    ResourceLoader::ClearCache();
    EXPECT_EQ(Files::Read(orders), "receipt");
    EXPECT_FALSE(Preferences::Has("hdFlag"));
    ASSERT_TRUE(Load());
    EXPECT_THAT(Downloads(), Contains("/Android/map"));
}

// The first screens ask for bundles long before the gateway has sent its switches.
TEST_F(LoadingTest, ReportsFailuresWhereTheGatewaySaysSo)
{
    ResourceLoader::TryGetAssetBundle("图标");
    std::string report;
    standin::HttpServer service(thread, [&](const standin::HttpRequest& request) {
        const std::lock_guard guard(lock);
        report = request.body;
        return standin::HttpReply{};
    });
    GameSwitches::Set(fmt::format(R"({{"ErrorReportUrl":"http://127.0.0.1:{}/"}})", service.Port()));
    ResourceLoader::SendErrorReport(4, "host:1");
    EXPECT_TRUE(Wait([&] {
        const std::lock_guard guard(lock);
        return report == R"({"userId":0,"type":4,"errMsg":"host:1","sceneId":0,"battleId":0})";
    }));
}

TEST_F(LoadingTest, AsksWhoWasAwayForTooLongToConnectAgain)
{
    ASSERT_TRUE(Load());
    struct Pause {
        int seconds;
        bool inShop;
        size_t boxes;
    };
    for (const Pause& pause : {Pause{60, false, 0}, Pause{61, false, 1}, Pause{61, true, 0}}) {
        messages.clear();
        ResourceLoader::IsForceNoPause = pause.inShop;
        Device::Paused().Raise(true);
        Clock::Pass(pause.seconds);
        Device::Paused().Raise(false);
        EXPECT_EQ(messages.size(), pause.boxes) << pause.seconds;
    }
}
