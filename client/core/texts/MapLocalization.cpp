/*
 * Loads one battlefield's texts in one language into strDic. Load drives the steps: the cache file
 * fills strDic when its language and version fit, the archive is fetched and unpacked when
 * NeedsArchive asks for it, then the language's text file is laid over strDic and the result is
 * saved as the new cache. A failed download or unpacking ends the load early with a text in error.
 */
#include "client/core/texts/MapLocalization.h"

#include "client/core/Archive.h"
#include "client/core/texts/TextFile.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/files/Files.h"
#include "protocol/codec/Octets.h"

static std::filesystem::path Kept(const std::string& file)
{
    return Files::DataFolder() / file;
}

// Apart from the texts that all battlefields share: nobody vouches for what a map's archive calls its files.
static std::filesystem::path TextFolder()
{
    return Kept("map_texts");
}

// The name holds no language, so a battlefield has one cache file, and saving another language
// replaces it.
std::string MapLocalization::GetCacheFileName() const
{
    return fmt::format("translate_map_{}.dat", _source.battlefield);
}

std::string MapLocalization::TextFileName(Language language) const
{
    return fmt::format("txt_{}_{}.csv", _source.mapFile, NameOf(language));
}

// The shared pointer is taken by value: the coroutine holds it, so the map outlives the wait for
// the download.
Routine MapLocalization::Load(std::shared_ptr<MapLocalization> map, Language language)
{
    map->error.clear();
    map->strDic.clear();
    const Cached cached = map->LoadFromCache(language);
    if (map->NeedsArchive(cached, language)) {
        const auto archive = Download::Get(Utils::JoinUrl(map->_source.mapUrl, "localization.zip"));
        co_await archive;
        if (!archive->Error().empty()) {
            map->error = Localization::Get("ResourceLoader_Download_Map_Language_Error");
            Log::Error("{},url:{},{}", map->error, map->_source.mapUrl, archive->Error());
            co_return;
        }
        const Utils::Unpacked unpacked = Utils::UnpackTexts(archive->Body(), TextFolder());
        if (unpacked != Utils::Unpacked::Whole) {
            map->error =
                Localization::Get(unpacked == Utils::Unpacked::NoRoom ? "ResourceLoader_cache_Config_Error"
                                                                      : "ResourceLoader_Unzip_Map_Language_Error");
            Log::Error("{}", map->error);
            co_return;
        }
    }
    // Also runs after a cache hit: the file's texts win over cached ones with the same key, and
    // without a file the cached ones stay.
    map->LoadTextFile(language);
    map->Save(language);
}

// The archive holds all languages: after one of them was loaded, the others are on the device too.
bool MapLocalization::NeedsArchive(const Cached& cached, Language language) const
{
    // Version -1 stands for no usable cache. It needs a test of its own, as it would equal a
    // source whose lastestVersion is still -1.
    if (cached.version == -1 || cached.version != _source.lastestVersion) return true;
    return cached.language != language && !std::filesystem::exists(TextFolder() / TextFileName(language));
}

MapLocalization::Cached MapLocalization::LoadFromCache(Language language)
{
    const auto file = Files::Read(Kept(GetCacheFileName()));
    if (!file) return {};
    qvio::OctetsStream os({reinterpret_cast<const uint8_t*>(file->data()), file->size()});
    Localization::Texts texts;
    for (int32_t count = os.Unmarshal_int(); count > 0 && !os.Eos(); --count) {
        // The key needs its own statement: an assignment evaluates its right side first, which
        // would read the text before the key.
        const std::string key = os.Unmarshal_string();
        texts[key] = os.Unmarshal_string();
    }
    // After the pairs exactly 12 bytes must be left, for the language and the version. With any
    // other rest the file is removed, and the empty Cached makes NeedsArchive ask for the archive.
    if (os.Remain() != sizeof(int32_t) + sizeof(int64_t)) {
        Log::Warning("Error loading cache translation, battle name = {}", _source.name);
        std::error_code ignored;
        std::filesystem::remove(Kept(GetCacheFileName()), ignored);
        return {};
    }
    Cached cached;
    cached.language = static_cast<Language>(os.Unmarshal_int());
    cached.version = os.Unmarshal_long();
    // The texts must fit both, but language and version are returned either way, since
    // NeedsArchive judges the unpacked files by them.
    if (cached.language == language && cached.version == _source.lastestVersion) strDic = std::move(texts);
    return cached;
}

void MapLocalization::LoadTextFile(Language language)
{
    const auto file = Files::Read(TextFolder() / TextFileName(language));
    if (!file) return;
    ReadTexts(*file, true, [this](std::string key, std::string text) {
        if (key.starts_with("##")) key.erase(0, 2);
        strDic[key] = std::move(text);
    });
}

void MapLocalization::Save(Language language) const
{
    // An empty cache marked with the current version would keep the next Load from fetching the
    // archive.
    if (_source.lastestVersion < 1 || strDic.empty()) return;
    qvio::OctetsStream os;
    os.Marshal(static_cast<int32_t>(strDic.size()));
    for (const auto& [key, text] : strDic)
        os.Marshal(key).Marshal(text);
    os.Marshal(static_cast<int32_t>(language)).Marshal(_source.lastestVersion);
    const auto bytes = os.Written();
    Files::Write(Kept(GetCacheFileName()), {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}
