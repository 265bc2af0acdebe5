#include "tests/engine/EngineTest.h"

#include "engine/assets/Bundles.h"
#include "engine/assets/Prefab.h"
#include "engine/device/Preferences.h"
#include "engine/files/Files.h"

#include <sys/stat.h>
#include <zip.h>
#include <zlib.h>

#include <filesystem>
#include <random>
#include <stdexcept>

namespace {

class Engine : public Component {
public:
    int32_t power = 5;
    std::string fuel = "oil";
    Ref<Object> wheel;
    Ref<Engine> other;
    std::vector<float> gears;
    Vector3 at{0};

protected:
    // Keeps what `power` was at this moment. It would be 5 if a prefab set its values after
    // OnCreate.
    void OnCreate() override { powerAtBirth = power; }

public:
    int32_t powerAtBirth = 0;
};
// These are the fields that the tests set from a prefab's text. `powerAtBirth` is left out, as it
// is a result.
COMPONENT(Engine, power, fuel, wheel, other, gears, at);

struct Picture : Asset {
    std::string pixels;
};

std::string MakeBundle(const std::vector<std::pair<std::string, std::string>>& files)
{
    zip_error_t error{};
    zip_source_t* source = zip_source_buffer_create(nullptr, 0, 0, &error);
    // zip_close gives up the archive's hold on the source. This second one keeps the finished
    // bytes readable until zip_source_free.
    zip_source_keep(source);
    zip_t* zip = zip_open_from_source(source, ZIP_TRUNCATE, &error);
    // The buffers are not copied, and they are read when the archive is closed. `files` therefore
    // has to live beyond zip_close.
    for (const auto& [name, content] : files)
        zip_file_add(zip, name.c_str(), zip_source_buffer(zip, content.data(), content.size(), 0), ZIP_FL_ENC_UTF_8);
    EXPECT_EQ(zip_close(zip), 0);
    zip_stat_t about;
    zip_source_stat(source, &about);
    std::string bytes(about.size, '\0');
    zip_source_open(source);
    zip_source_read(source, bytes.data(), bytes.size());
    zip_source_close(source);
    zip_source_free(source);
    return bytes;
}

class AssetsTest : public EngineTest {
protected:
    void SetUp() override
    {
        EngineTest::SetUp();
        Files::SetDataFolder(folder);
        // The bytes are kept as they are, so that a test can compare them without a real image.
        Bundle::AddKind<Picture>(".png", [](const std::string& bytes, const std::string&) {
            auto picture = std::make_shared<Picture>();
            picture->pixels = bytes;
            return picture;
        });
    }
    void TearDown() override
    {
        EngineTest::TearDown();
        std::filesystem::remove_all(folder);
    }
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("engine-test-" + std::to_string(getpid()));
};

TEST_F(AssetsTest, AssetsAreFoundByNameAndKind)
{
    auto bundle = Bundle::Open(MakeBundle({{"Art/Tank.txt", "a text"},
                                           {"Art/tank.png", "a picture"},
                                           {"坦克.PNG", "another"},
                                           {"strange.xyz", "?"},
                                           {"broken.prefab", "no tree"}}));
    // The name may come with its folder, its ending, both or neither, in upper or lower case.
    // Tank.txt has the same name, so the type asked for decides between them.
    for (const char* name : {"tank", "TANK", "tank.png", "Art/Tank", "art/tank.PNG"})
        EXPECT_EQ(bundle->Get<Picture>(name)->pixels, "a picture") << name;
    EXPECT_EQ(bundle->Get<TextAsset>("tank")->bytes, "a text");
    EXPECT_EQ(bundle->Get<Picture>("坦克")->pixels, "another");
    EXPECT_EQ(bundle->Get<Picture>("tank"), bundle->Get<Picture>("tank"));
    // In order: a file of another kind, part of a name, an ending that no kind is registered for,
    // no name, and a folder.
    for (const char* name : {"tank.txt", "ank", "strange", "", "Art"})
        EXPECT_FALSE(bundle->Get<Picture>(name)) << name;
    // A broken prefab shows when it is asked for and gives null with one failure. Bytes that are
    // no archive already throw in Open.
    EXPECT_FALSE(bundle->Get<Prefab>("broken"));
    EXPECT_EQ(TakeFailures().size(), 1u);
    EXPECT_THROW(Bundle::Open("no zip"), std::runtime_error);
}

TEST_F(AssetsTest, DamagedBundlesDoNoHarm)
{
    const std::string whole =
        MakeBundle({{"a.txt", std::string(300, 'a')}, {"b.prefab", "object A\n  Engine power=1\n"}});
    // The default seed makes the same 500 damaged archives in each run, so a failure can be
    // repeated.
    std::minstd_rand random;
    for (int i = 0; i < 500; i++) {
        // One in five is cut at a random length. Up to three bytes are then overwritten.
        std::string damaged = whole.substr(0, i % 5 ? whole.size() : random() % whole.size());
        for (int n = 0; n < 3 && !damaged.empty(); n++)
            damaged[random() % damaged.size()] = char(random());
        try {
            auto bundle = Bundle::Open(damaged);
            auto text = bundle->Get<TextAsset>("a");
            // Damage may cost the asset, but it must not give a wrong one. A std::runtime_error is
            // accepted too, and an exception of another type is not.
            EXPECT_TRUE(!text || text->bytes == std::string(300, 'a'));
            if (auto prefab = bundle->Get<Prefab>("b")) prefab->Make()->DestroyNow();
        } catch (const std::runtime_error&) {
        }
    }
    TakeFailures();
}

TEST_F(AssetsTest, BundlesComeThroughTheCache)
{
    const auto version = BundleHash::FromText("00000000000000000000000000000001").value();
    const BundleHash next{{0, 0, 0, 2}};
    const std::string bytes = MakeBundle({{"a.txt", "first"}});
    const auto source = folder / "source" / "基础包";
    const std::string address = "file://" + source.string();
    Files::Write(source, bytes);
    const auto load = [&](const BundleHash& wanted, uint32_t checksum = 0) {
        auto request = Bundles::Load(address, wanted, checksum);
        Frame();
        EXPECT_TRUE(request->IsDone());
        return request;
    };

    // 1 is not the checksum of these bytes, so the load fails and nothing enters the cache.
    EXPECT_NE(load(version, 1)->Error(), "");
    EXPECT_FALSE(Bundles::IsCached("基础包", version));
    const auto checksum = uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
    auto first = load(version, checksum)->Result();
    ASSERT_TRUE(first);
    EXPECT_EQ(Bundles::FindAsset<TextAsset>("a")->bytes, "first");

    // With the source spoiled, the same version still gives the bundle that is loaded, while a new
    // version has to go to the source and fails.
    Files::Write(source, "no bundle");
    EXPECT_EQ(load(version)->Result(), first);
    EXPECT_NE(load(next)->Error(), "");
    EXPECT_FALSE(Bundles::IsCached("基础包", next));

    first->Unload();
    EXPECT_FALSE(Bundles::FindAsset<TextAsset>("a"));
    // The source is still spoiled, so "first" can only come from the cache. Both requests are open
    // before the frame in `load` runs, and they must share one bundle.
    const auto one = Bundles::Load("file://" + source.string(), version), other = load(version);
    EXPECT_EQ(one->Result()->Get<TextAsset>("a")->bytes, "first");
    EXPECT_EQ(one->Result(), other->Result()) << "both asked before it was there";

    Files::Write(source, MakeBundle({{"a.txt", "second"}}));
    load(next);
    Bundles::RemoveOthers("基础包", next);
    EXPECT_FALSE(Bundles::IsCached("基础包", version));
    EXPECT_TRUE(Bundles::IsCached("基础包", next));
    Bundles::RemoveAll("基础包");
    EXPECT_FALSE(Bundles::IsCached("基础包", next));
}

TEST_F(AssetsTest, ADamagedBundleIsFetchedAgain)
{
    const BundleHash version{{0, 0, 0, 1}};
    std::string bytes = MakeBundle({{"a.txt", "one wrong bit"}});
    // Three bytes after the end of the first "a.txt", so a bit of the content is wrong while the
    // archive can still be opened.
    bytes[bytes.find("a.txt") + 8] ^= 1;
    const auto source = folder / "source" / "pictures";
    Files::Write(source, bytes);
    const auto request = Bundles::Load("file://" + source.string(), version);
    Frame();
    // The damage is not seen until the asset is read. That read drops the bundle from the cache,
    // so that a later load fetches it anew.
    EXPECT_TRUE(Bundles::IsCached("pictures", version));
    EXPECT_FALSE(request->Result()->Get<TextAsset>("a"));
    EXPECT_FALSE(Bundles::IsCached("pictures", version));
    EXPECT_EQ(TakeFailures().size(), 1u);

    // One that can't even be opened is fetched at once.
    const BundleHash next{{0, 0, 0, 2}};
    Files::Write(source, MakeBundle({{"a.txt", "whole"}}));
    // Written where the cache keeps this version, as if an earlier run had left half a file.
    Files::Write(folder / "bundles" / "pictures" / next.Text(), "cut off");
    const auto again = Bundles::Load("file://" + source.string(), next);
    Frame();
    Frame();
    ASSERT_TRUE(again->Result());
    EXPECT_EQ(again->Result()->Get<TextAsset>("a")->bytes, "whole");
}

TEST_F(AssetsTest, APrefabIsATreeWithItsValues)
{
    // Indentation makes the tree. `wheel` and `other` name objects that come further down, so they
    // can't be resolved before the whole tree exists. `other` names an object and receives the
    // Engine on it.
    const Prefab prefab(R"(
# A lorry.
object Lorry scale="2 2 2"
    Engine power=80 fuel="heavy oil" wheel=Axle/Wheel gears="1, 2.5,3" other=Axle
    object Axle position="1 0 0" rotation="0 90 0"
        Engine at="1 2 3"
        object Wheel active=false
)");
    auto lorry = prefab.Make();
    auto found = lorry->Get<Engine>();
    auto axle = lorry->Find("Axle");
    EXPECT_EQ(found->powerAtBirth, 80);
    EXPECT_EQ(found->fuel, "heavy oil");
    EXPECT_EQ(found->wheel, axle->Find("Wheel"));
    EXPECT_EQ(found->other, axle->Get<Engine>());
    EXPECT_THAT(found->gears, ElementsAre(1, 2.5f, 3));
    // Fields that the text leaves out keep the values of the class, here 5.
    EXPECT_EQ(found->other->power, 5);
    EXPECT_EQ(found->other->at, Vector3(1, 2, 3));
    // A position in the text is relative to the parent: 1 under a scale of 2 is 2 in the world.
    EXPECT_EQ(axle->Position(), Vector3(2, 0, 0));
    EXPECT_TRUE(axle->IsActive());
    EXPECT_FALSE(axle->Find("Wheel")->IsActive());

    // Mistakes in the form throw while the text is read: no root, a second root, a component
    // outside an object, a field without a value and an open quotation mark.
    for (const char* broken : {"", "Engine", "object A\nobject B", "object A\nEngine", "object A\n  Engine power",
                               "object A\n  Engine fuel=\"oil"})
        EXPECT_THROW(Prefab{broken}, std::runtime_error) << broken;
    // The form is right here, so the object is still made. The value that is no number and the
    // unknown component are reported as one failure each.
    Prefab("object A\n  Engine power=much\n  Unheard").Make();
    EXPECT_EQ(TakeFailures().size(), 2u);
}

TEST_F(AssetsTest, NamesFromOutsideStayInTheirFolder)
{
    for (const char* good : {"a", "a/b.txt", "host_8080_path", "基础包", "..a"})
        EXPECT_EQ(Files::Inside(folder, good), folder / good);
    // Refused are paths that climb out, absolute ones, backslashes and names that mean a folder
    // itself. "..a" above is good, because it is an ordinary name that begins with dots.
    for (const char* bad : {"", ".", "..", "../a", "a/../../b", "/etc/passwd", "a/..", "a\\..\\b", "a/"})
        EXPECT_FALSE(Files::Inside(folder, bad)) << bad;
}

TEST_F(AssetsTest, FilesOfTheSystemAreReadAsFarAsTheyGo)
{
    // The size that the system states for such a file is not the length of its content, so reading
    // has to go on to the real end.
    const auto processors = Files::Read("/sys/devices/system/cpu/online");
    ASSERT_TRUE(processors);
    EXPECT_TRUE(processors->starts_with('0') && processors->ends_with('\n')) << *processors;
}

TEST_F(AssetsTest, PreferencesWaitForRoomOnTheDisk)
{
    const auto full = folder / "full";
    // A plain file where the data folder should be makes writing fail.
    Files::Write(full, "no folder");
    Files::SetDataFolder(full);
    Preferences::SetInt("level", 5);
    Frame();
    EXPECT_EQ(TakeFailures().size(), 1u);
    std::filesystem::remove(full);
    // "level" could not be saved and is kept in memory. This change leads to another save, which
    // writes both.
    Preferences::SetInt("gold", 7);
    Frame();
    Files::SetDataFolder(folder);
    // Going to another folder and back shows that 5 is read from the disk.
    EXPECT_FALSE(Preferences::Has("level"));
    Files::SetDataFolder(full);
    EXPECT_EQ(Preferences::GetInt("level"), 5);
}

TEST_F(AssetsTest, PreferencesOutliveARun)
{
    // A stored 0 has to differ from no value, so it is read back below with 7 as the default. The
    // byte \xff further down is not valid UTF-8 and must survive as well.
    Preferences::SetInt("level", 0);
    Preferences::SetFloat("volume", 1);
    Preferences::SetText("名字", "\xff or not");
    Secrets::Set("password", "1234");
    Frame();

    // As a new run would: from the files alone.
    Files::SetDataFolder(folder / "elsewhere");
    EXPECT_FALSE(Preferences::Has("level"));
    Files::SetDataFolder(folder);
    EXPECT_EQ(Preferences::GetInt("level", 7), 0);
    EXPECT_EQ(Preferences::GetFloat("volume"), 1);
    // The value was stored as a float, so asking for an integer gives the default.
    EXPECT_EQ(Preferences::GetInt("volume", 7), 7);
    EXPECT_EQ(Preferences::GetText("名字"), "\xff or not");
    Preferences::Remove("level");
    EXPECT_EQ(Preferences::GetInt("level", 7), 7);
    // Clear() empties the preferences and leaves the secrets alone.
    Preferences::Clear();
    EXPECT_EQ(Secrets::Get("password"), "1234");

    struct stat about;
    ASSERT_EQ(stat((folder / "secrets").c_str(), &about), 0);
    // Only the owner may read and write the file.
    EXPECT_EQ(about.st_mode & 0777, 0600u);

    // Writes the cleared preferences before the folder changes.
    Frame();
    Files::SetDataFolder(folder / "elsewhere");
    EXPECT_EQ(Secrets::Get("password"), "");
    EXPECT_FALSE(Preferences::Has("volume"));
    Files::Write(folder / "preferences", "broken");
    Files::SetDataFolder(folder);
    EXPECT_EQ(Preferences::GetInt("level", 7), 7);
    EXPECT_EQ(TakeFailures().size(), 1u);
}

}

TEST_F(AssetsTest, TheCacheKeepsWithinItsRoomWhatWasAskedForLast)
{
    const auto load = [&](const char* name, uint32_t version) {
        const auto request =
            Bundles::Load("file://" + (folder / "source" / name).string(), BundleHash{{0, 0, 0, version}});
        Frame();
        return request;
    };
    for (const char* name : {"a", "b", "c"})
        Files::Write(folder / "source" / name, MakeBundle({{"x.txt", std::string(100, 'x')}}));
    const auto size = int64_t(std::filesystem::file_size(folder / "source" / "a"));
    // Room for two of the three bundles, which are equally large. Loading "a" a second time makes
    // "b" the one not used for longest, so "b" gives way to "c".
    Bundles::SetMostBytes(2 * size);
    load("a", 1);
    load("b", 1);
    load("a", 1);
    load("c", 1);
    EXPECT_TRUE(Bundles::IsCached("a", {{0, 0, 0, 1}}));
    EXPECT_FALSE(Bundles::IsCached("b", {{0, 0, 0, 1}}));
    EXPECT_TRUE(Bundles::IsCached("c", {{0, 0, 0, 1}}));
    // The limit outlasts the test, so it is lifted again.
    Bundles::SetMostBytes(INT64_MAX);
}
