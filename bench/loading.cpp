// A config of full size, and a start of the client that finds everything on the device.
#include "client/core/CommonConfig.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "config/tables/Table.h"
#include "config/tables/battlefield.h"
#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/files/Files.h"
#include "protocol/codec/Registry.h"
#include "standin/net/HttpServer.h"
#include "tools/content/Bundles.h"

#include <benchmark/benchmark.h>

#include <thread>

#include <unistd.h>

namespace {

using qvio::Kind;

// Shared out evenly among the tables, however many there are.
constexpr int RowsInAll = 60'000;

// Numbers and texts that differ from row to row, as keys must.
void FillRow(const qvio::Type& type, void* row, int32_t number)
{
    // Works from the type's description, so it fits any record. Row 7 gets 7 in its whole numbers,
    // 0.875 in its fractions and "##ROW_7" in its texts. Other kinds, such as lists and nested
    // records, keep the value they were made with.
    for (const qvio::Field& field : type.fields) {
        void* at = field.In(row);
        switch (field.kind) {
        case Kind::Int:
            *static_cast<int32_t*>(at) = number;
            break;
        case Kind::Long:
            *static_cast<int64_t*>(at) = number;
            break;
        case Kind::Float:
            *static_cast<float*>(at) = static_cast<float>(number) / 8;
            break;
        case Kind::Text:
            *static_cast<std::string*>(at) = "##ROW_" + std::to_string(number);
            break;
        default:
            break;
        }
    }
}

content::Files MakeTables()
{
    content::Files files;
    const auto tables = config::ConfigFiles();
    // The one added makes up for the division rounding down and leaves every table at least one
    // row: 7 tables would get 8,572 each.
    const int32_t rows = RowsInAll / static_cast<int32_t>(tables.size()) + 1;
    for (const auto& [file, type] : tables) {
        const Shared<char> table(type->make(false));
        // The rows are expected in the first field. A table where that is no collection, or one
        // with records as keys, gets no rows but still has its file.
        const qvio::Field& field = type->fields[0];
        if (field.collection && field.collection->key != Kind::Record)
            for (int32_t i = 1; i <= rows; ++i) {
                const int64_t key = i;
                // The collection takes the key by address and returns the place of the new row.
                // FillRow then writes the same number into the row, so a field that repeats the
                // key agrees with it.
                void* row = field.collection->add(field.In(table.get()), &key);
                if (field.collection->record) FillRow(*field.collection->record, row, i);
            }
        qvio::OctetsStream os;
        type->marshal(table.get(), os);
        files[file] = std::string(reinterpret_cast<const char*>(os.Written().data()), os.Written().size());
    }
    return files;
}

// A client whose device and servers have everything, with 30,000 texts and 100 bundles.
class Client {
public:
    // Everything the server can be asked for is put into files before Start sends the first
    // request. The handler only reads them, so nothing should be added once loading has begun.
    // Start then loads it all for the first time, which leaves the later, measured starts with the
    // files at hand.
    Client()
    {
        Files::SetDataFolder(folder);
        CommonConfig::Use("");
        answers.On<AllMapVersionReq>([](const auto&, standin::Peer& peer) { peer.Send<AllMapVersionRep>({}); });
        SocketWorker::_ServerIP = "127.0.0.1";
        SocketWorker::_ServerPort = server.Port();
        const std::string root = "http://127.0.0.1:" + std::to_string(server.Port());
        ResourceLoader::InitAssetRoot(root + "/");

        std::string texts;
        for (int i = 0; i < 30'000; ++i)
            texts += "KEY_" + std::to_string(i) + ",A text of the usual length that tells the player something\n";
        // The names returned by Put have no leading slash, and neither does the prefix end in one.
        urls =
            Share(DataURLRep::Data{._urlPrefix = root,
                                   ._dataFolder = Put(MakeTables()),
                                   ._translateFolder = Put({{"txt_client_en.csv", texts}, {"txt_data_en.csv", ""}})});
        content::Bundles bundles;
        for (int i = 0; i < 100; ++i)
            bundles["Skein/" + std::to_string(i)]["file.txt"] = std::string(10'000, 'x');
        content::WriteBundles(bundles, folder / "published");
        // Published bundles are served from memory under the path they have below the folder:
        // "published/a/b" answers to "/Android/a/b".
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder / "published"))
            if (file.is_regular_file())
                files["/Android/" + std::filesystem::relative(file, folder / "published").string()] =
                    *Files::Read(file);
        Start();
    }
    ~Client() { std::filesystem::remove_all(folder); }

    // From the lobby's answer to "ready", at sixty frames a second.
    void Start()
    {
        // Each start begins with an empty scene, so nothing of the last one is measured along with
        // it.
        Scene::Clear();
        ResourceLoader::LoadConfigAndBundles(urls);
        // Loading goes on in the frames, so they must run until it is done. There is no limit: a
        // load that cannot finish keeps this waiting.
        while (!ResourceLoader::IsReady()) {
            Loop::Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    }

private:
    // The name comes from the packed bytes, so the same content has the same name on each start.
    // The file is stored with a leading slash, as a request's path has it.
    std::string Put(const content::Files& archive)
    {
        const std::string packed = content::Zip(archive), name = content::VersionOf(packed) + "_";
        files["/" + name] = packed;
        return name;
    }
    standin::HttpReply Answer(const standin::HttpRequest& request) const
    {
        // A path that was not put there gets 404 and not an empty file.
        const auto file = files.find(request.path);
        return file == files.end() ? standin::HttpReply{.status = 404} : standin::HttpReply{.body = file->second};
    }

    // The process id keeps two runs at the same time out of each other's folder, which the
    // destructor removes.
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("loading-" + std::to_string(getpid()));
    std::map<std::string, std::string> files;
    standin::Answers answers;
    standin::ServerThread thread;
    // Declared after the files, the answers and the thread, so it is destroyed before them and no
    // request finds them gone. Requests with POST carry messages and go to the answers, and all
    // others ask for a file.
    standin::HttpServer server{thread, [this](const standin::HttpRequest& request) {
                                   return request.method == "POST" ? standin::HttpServer::Frames(answers)(request)
                                                                   : Answer(request);
                               }};
    Shared<DataURLRep::Data> urls;
};

// The tables are made once, outside the loop. Each pass parses them into a fresh set and also pays
// for destroying it.
void ReadAllTables(benchmark::State& state)
{
    const content::Files files = MakeTables();
    for (auto _ : state) {
        ConfigSets set;
        // A table that cannot be read marks the run as failed under its file's name, though the
        // rest of this pass still goes on.
        for (const auto& [name, bytes] : files)
            if (!set.ParseConfig(name, {reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}))
                state.SkipWithError(name.c_str());
        benchmark::DoNotOptimize(set.GetConfig<TBattlefield>().Get(7));
    }
}
BENCHMARK(ReadAllTables)->Unit(benchmark::kMillisecond);

void StartWithEverythingOnTheDevice(benchmark::State& state)
{
    Client client;
    for (auto _ : state)
        client.Start();
}
// Real time counts, as a start spends much of its time asleep or waiting for other threads, which
// processor time would leave out. The sleep between frames makes the result move in steps of about
// 16 milliseconds.
BENCHMARK(StartWithEverythingOnTheDevice)->Unit(benchmark::kMillisecond)->UseRealTime();

}
