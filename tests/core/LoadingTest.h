#pragma once

#include "client/core/GameSwitches.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "config/tables/battlefield.h"
#include "config/tables/map.h"
#include "engine/assets/Bundle.h"
#include "engine/device/Preferences.h"
#include "tests/core/NetworkTest.h"
#include "tools/content/Bundles.h"

#include <map>

using testing::Contains;
using testing::HasSubstr;

// The loading road against a real lobby and file server. Time runs while it waits.
class LoadingTest : public NetworkTest {
protected:
    void SetUp() override
    {
        NetworkTest::SetUp();
        Preferences::Clear();
        Preferences::SetInt("Translate", static_cast<int64_t>(Language::en));
        GameSwitches::Set("{}");
        static const auto core =
            Bundle::Open(content::Zip({{"txt_core_en.csv", "CORE,core\n"}, {"txt_core_cn.csv", ""}}));
        BuiltIn::Add(core);

        answers.On<AllMapVersionReq>(
            [this](const auto&, standin::Peer& client) { client.Send<AllMapVersionRep>({.versions = mapUrls}); });
        SocketWorker::_ServerIP = "127.0.0.1";
        SocketWorker::_ServerPort = server.Port();
        root = "http://127.0.0.1:" + std::to_string(server.Port());
        ResourceLoader::InitAssetRoot(root + "/");
        ResourceLoader::StreamFolder.clear();

        TBattlefield battlefields;
        battlefields._data = {{.id = 1, ._name = "##RIVER", ._mapFile = "river"}, {.id = 2, ._mapFile = "hill"}};
        config = {{"tbattlefield", Bytes(battlefields)}};
        texts = {{"txt_client_en.csv", "HELLO,Hello\\nthere\nRIVER,The River\n"},
                 {"txt_data_en.csv", "DATA,data, with a comma\r\n"},
                 {"txt_client_cn.csv", "HELLO,你好\n"},
                 {"txt_data_cn.csv", ""}};
        bundles = {{"map", {{"tiles.bytes", "tiles"}}}, {"Skein/基础包", {{"base.txt", "base"}}}};
        Publish();
    }
    void TearDown() override
    {
        NetworkTest::TearDown();
        GameSwitches::Set("{}");
    }

    template <class T>
    static std::string Bytes(const T& object)
    {
        const auto bytes = qvio::ToBytes(object);
        return {reinterpret_cast<const char*>(bytes.Data()), bytes.Size()};
    }

    // Puts everything on the server under the versions that it has now.
    void Publish()
    {
        urls = Share(DataURLRep::Data{._urlPrefix = root + "/data",
                                      ._dataFolder = Put(config, "config"),
                                      ._translateFolder = Put(texts, "texts")});
        const auto folder = this->folder / "published";
        content::WriteBundles(bundles, folder);
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
            if (file.is_regular_file())
                files["/Android/" + std::filesystem::relative(file, folder).string()] = *Files::Read(file);
    }
    std::string Put(const content::Files& archive, const std::string& kind)
    {
        return PutPacked(content::Zip(archive), kind);
    }
    std::string PutPacked(const std::string& packed, const std::string& kind)
    {
        const std::string name = content::VersionOf(packed) + "_" + kind;
        files["/data/" + name] = packed;
        return name;
    }

    // Until everything is there or a box tells what is wrong.
    bool Load()
    {
        asked.clear();
        messages.clear();
        ResourceLoader::LoadConfigAndBundles(urls);
        return WaitForEnd();
    }
    bool WaitForEnd()
    {
        EXPECT_TRUE(Wait([this] { return ResourceLoader::IsReady() || !messages.empty(); }));
        return ResourceLoader::IsReady();
    }
    static bool Wait(const std::function<bool()>& condition)
    {
        return NetworkTest::Wait([&] {
            Frame();
            return condition();
        });
    }

    std::optional<standin::HttpReply> Answer(const standin::HttpRequest& request)
    {
        if (request.method == "POST") return standin::HttpServer::Frames(answers)(request);
        const std::lock_guard guard(lock);
        asked.push_back(request.path);
        const auto file = files.find(request.path);
        if (file == files.end()) return standin::HttpReply{.status = 404};
        return standin::HttpReply{.body = file->second};
    }
    // Those that a start with nothing new doesn't need.
    Lines Downloads()
    {
        const std::lock_guard guard(lock);
        Lines downloads;
        for (const std::string& path : asked)
            if (!path.ends_with("PackageSize.txt") && !path.ends_with("/Android") && !path.ends_with("/hd/hd") &&
                !path.ends_with("/Skein/Skein"))
                downloads.push_back(path);
        return downloads;
    }

    void ShowMessageBox(const std::string& name, const std::string& text, const std::string&,
                        std::function<void()> button) override
    {
        title = name;
        messages.push_back(text);
        pressed = std::move(button);
    }
    void LoadPackage(const std::string& package) override { packages.push_back(package); }
    bool IsStrongDevice() override { return true; }

    std::mutex lock;
    std::map<std::string, std::string> files; // on the server, by path
    Lines asked;
    standin::Answers answers;
    standin::HttpServer server{thread, [this](const auto& request) { return Answer(request); }};
    std::string root;

    content::Files config, texts;
    content::Bundles bundles;
    Map<int32_t, Shared<MapUrl>> mapUrls;
    Shared<DataURLRep::Data> urls;

    Lines messages, packages;
    std::string title; // of the last message
    std::function<void()> pressed;
};
