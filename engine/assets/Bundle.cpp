/*
 * Finds files of a zip by name and kind and turns them into assets. Opening a bundle lists the
 * names under which a file may be asked for, but unpacks nothing. Get goes through the files that
 * share a name, picks one whose ending stands for the wanted kind, and has it unpacked and read on
 * first use; the result stays in a slot beside the file. A file that can't be read is logged and
 * counts as absent.
 */
#include "engine/assets/Bundle.h"

#include "engine/Log.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Prefab.h"
#include "engine/files/Archive.h"
#include "engine/text/SmallLetters.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace engine {

namespace {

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

std::string_view NameOf(std::string_view path)
{
    // Without a slash rfind gives npos, and npos + 1 is 0: the whole path is the name.
    return path.substr(path.rfind('/') + 1);
}

std::string_view WithoutEnding(std::string_view path)
{
    const size_t dot = path.rfind('.');
    // A dot in a folder doesn't count. In "v1.2/readme" it stands at 2, before the name's start at
    // 5, so the path stays whole.
    return dot == path.npos || dot < path.size() - NameOf(path).size() ? path : path.substr(0, dot);
}

}

struct Bundle::Archive {
    explicit Archive(const std::filesystem::path& file) : zip(file) {}
    explicit Archive(std::string packed) : bytes(std::move(packed)), zip(std::string_view(bytes)) {}

    // Must stay before zip, which is opened on a view of these bytes: members are made in this
    // order and destroyed in reverse.
    const std::string bytes; // of one that isn't a file
    const engine::Archive zip;
};

void Bundle::AddKind(std::string ending, std::type_index kind, Reader reader)
{
    // An ending has one reader, so a later one replaces an earlier one, the built-in kinds
    // included.
    std::erase_if(GetKinds(), [&](const Kind& each) { return each.ending == ending; });
    GetKinds().push_back({std::move(ending), kind, std::move(reader)});
}

std::shared_ptr<Bundle> Bundle::Open(std::string bytes, std::string name)
{
    return std::shared_ptr<Bundle>(new Bundle(std::move(name), std::make_unique<Archive>(std::move(bytes))));
}

std::shared_ptr<Bundle> Bundle::OpenFile(const std::filesystem::path& file, std::string name)
{
    return std::shared_ptr<Bundle>(new Bundle(std::move(name), std::make_unique<Archive>(file)));
}

// The members are set in the order of their declaration: files is read from the opened archive
// before that moves into its own member. Each file gets an empty slot in assets.
Bundle::Bundle(std::string name, std::unique_ptr<Archive> opened)
    : name(std::move(name)), files(opened->zip.Names()), assets(files.size()), archive(std::move(opened))
{
    for (const std::string& file : files)
        keys.push_back(SmallLetters(file));
    // The names in places are views into keys, so keys must be complete before this loop and stay
    // unchanged after it. "UI/Icon.png" is found as "ui/icon.png", "icon.png", "ui/icon" and
    // "icon". The set drops names that are equal, so no file is listed twice under one.
    for (size_t i = 0; i < keys.size(); i++) {
        const std::string_view path = keys[i];
        for (const std::string_view known :
             std::set{path, NameOf(path), WithoutEnding(path), WithoutEnding(NameOf(path))})
            places[known].push_back(i);
    }
}

Bundle::~Bundle() = default;

void Bundle::Unload()
{
    files.clear();
    places.clear();
    keys.clear();
    assets.clear();
    archive = nullptr;
}

std::shared_ptr<Asset> Bundle::Get(std::string_view name, std::type_index kind)
{
    const auto found = places.find(SmallLetters(name));
    if (found == places.end()) return nullptr;
    // Files that share a short name, such as "icon.png" and "icon.txt", are told apart by kind.
    // After a failed read the search goes on with the next one, and the empty slot means that a
    // later call tries again.
    for (const size_t i : found->second) {
        const auto known =
            std::ranges::find_if(GetKinds(), [&](const Kind& each) { return keys[i].ends_with(each.ending); });
        if (known == GetKinds().end() || known->type != kind) continue;
        if (!assets[i]) assets[i] = Read(i, known->read);
        if (assets[i]) return assets[i];
    }
    return nullptr;
}

// One that is damaged leaves the cache: the next start fetches it anew.
static std::string Unpack(const engine::Archive& archive, size_t index, const Bundle& bundle)
{
    try {
        return archive.Read(index);
    } catch (const std::exception&) {
        // Does nothing for a bundle that isn't in the list of loaded ones. The exception goes on
        // to Read, which logs it.
        Bundles::RemoveDamaged(bundle);
        throw;
    }
}

std::shared_ptr<Asset> Bundle::Read(size_t index, const Reader& read)
{
    const std::string name(WithoutEnding(NameOf(files[index])));
    try {
        auto asset = read(Unpack(archive->zip, index, *this), name);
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
    // The order of adding is the order of searching: the first bundle that has the asset wins.
    bundles.push_back(std::move(bundle));
}

}
