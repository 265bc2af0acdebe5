#include "engine/assets/Bundle.h"

#include "engine/Log.h"
#include "engine/assets/Prefab.h"

#include <zip.h>

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace engine {

namespace {

// Larger than any picture or sound of ours: a small file can't claim all memory.
constexpr uint64_t LargestFile = 256 << 20;

struct Kind {
    std::string ending;
    std::type_index type;
    Bundle::Reader read;
};

std::shared_ptr<Asset> ReadText(const std::string& bytes, const std::string&)
{
    auto text = std::make_shared<TextAsset>();
    text->bytes = bytes;
    return text;
}

std::shared_ptr<Asset> ReadPrefab(const std::string& bytes, const std::string&)
{
    return std::make_shared<Prefab>(bytes);
}

std::vector<Kind>& GetKinds()
{
    static std::vector<Kind> kinds = {{".txt", typeid(TextAsset), ReadText},
                                      {".csv", typeid(TextAsset), ReadText},
                                      {".json", typeid(TextAsset), ReadText},
                                      {".bytes", typeid(TextAsset), ReadText},
                                      {".prefab", typeid(Prefab), ReadPrefab}};
    return kinds;
}

// Only the letters that file names of assets mix up; the others stay as they are.
std::string Lower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(),
                           [](unsigned char c) { return c < 128 ? char(std::tolower(c)) : char(c); });
    return lower;
}

std::string_view NameOf(std::string_view path)
{
    return path.substr(path.rfind('/') + 1);
}

std::string_view WithoutEnding(std::string_view path)
{
    const size_t dot = path.rfind('.');
    return dot == path.npos || dot < path.size() - NameOf(path).size() ? path : path.substr(0, dot);
}

// Both in small letters.
bool IsNamed(std::string_view path, std::string_view name)
{
    return path == name || NameOf(path) == name || WithoutEnding(path) == name || WithoutEnding(NameOf(path)) == name;
}

}

struct Bundle::Archive {
    // Of one that isn't a file.
    std::string bytes;
    zip_t* zip = nullptr;

    ~Archive()
    {
        if (zip) zip_discard(zip);
    }
    void Open(zip_source_t* source, zip_error_t& error);
    std::string Read(size_t index) const;
};

std::string Bundle::Archive::Read(size_t index) const
{
    zip_stat_t about;
    if (zip_stat_index(zip, index, 0, &about) != 0 || about.size > LargestFile)
        throw std::runtime_error("a file of the bundle is broken or too large");
    std::string read(about.size, '\0');
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(zip, index, 0), zip_fclose);
    char beyond;
    // Only a read beyond the end tests the file's check number.
    if (!file || zip_fread(file.get(), read.data(), read.size()) != int64_t(read.size()) ||
        zip_fread(file.get(), &beyond, 1) != 0)
        throw std::runtime_error("a file of the bundle is broken");
    return read;
}

void Bundle::AddKind(std::string ending, std::type_index kind, Reader reader)
{
    std::erase_if(GetKinds(), [&](const Kind& each) { return each.ending == ending; });
    GetKinds().push_back({std::move(ending), kind, std::move(reader)});
}

void Bundle::Archive::Open(zip_source_t* source, zip_error_t& error)
{
    zip = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    if (zip) return;
    zip_source_free(source);
    const std::string reason = zip_error_strerror(&error);
    zip_error_fini(&error);
    throw std::runtime_error("no bundle: " + reason);
}

std::shared_ptr<Bundle> Bundle::Open(std::string bytes, std::string name)
{
    auto archive = std::make_unique<Archive>();
    archive->bytes = std::move(bytes);
    zip_error_t error{};
    archive->Open(zip_source_buffer_create(archive->bytes.data(), archive->bytes.size(), 0, &error), error);
    return std::shared_ptr<Bundle>(new Bundle(std::move(name), std::move(archive)));
}

std::shared_ptr<Bundle> Bundle::OpenFile(const std::filesystem::path& file, std::string name)
{
    auto archive = std::make_unique<Archive>();
    zip_error_t error{};
    archive->Open(zip_source_file_create(file.c_str(), 0, -1, &error), error);
    return std::shared_ptr<Bundle>(new Bundle(std::move(name), std::move(archive)));
}

Bundle::Bundle(std::string name, std::unique_ptr<Archive> opened) : name(std::move(name)), archive(std::move(opened))
{
    for (int64_t i = 0; i < zip_get_num_entries(archive->zip, 0); i++) {
        const char* file = zip_get_name(archive->zip, uint64_t(i), ZIP_FL_ENC_GUESS);
        files.push_back(file ? file : "");
        keys.push_back(Lower(files.back()));
    }
    assets.resize(files.size());
}

Bundle::~Bundle() = default;

void Bundle::Unload()
{
    files.clear();
    keys.clear();
    assets.clear();
    archive = nullptr;
}

std::shared_ptr<Asset> Bundle::Get(std::string_view name, std::type_index kind)
{
    const std::string wanted = Lower(name);
    for (size_t i = 0; i < keys.size(); i++) {
        if (!IsNamed(keys[i], wanted)) continue;
        const auto known =
            std::ranges::find_if(GetKinds(), [&](const Kind& each) { return keys[i].ends_with(each.ending); });
        if (known == GetKinds().end() || known->type != kind) continue;
        if (!assets[i]) assets[i] = Read(i, known->read);
        if (assets[i]) return assets[i];
    }
    return nullptr;
}

std::shared_ptr<Asset> Bundle::Read(size_t index, const Reader& read)
{
    const std::string name(WithoutEnding(NameOf(files[index])));
    try {
        auto asset = read(archive->Read(index), name);
        if (asset) asset->name = name;
        return asset;
    } catch (const std::exception& failure) {
        Log::Once(LogLevel::Error, fmt::format("{} in the bundle {}: {}", files[index], this->name, failure.what()));
        return nullptr;
    }
}

std::vector<std::shared_ptr<Bundle>> BuiltIn::bundles;

void BuiltIn::Add(std::shared_ptr<Bundle> bundle)
{
    bundles.push_back(std::move(bundle));
}

}
