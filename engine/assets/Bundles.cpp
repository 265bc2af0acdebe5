/*
 * Gets bundles from the nearest place: one that is still loaded, else the file in the disk cache,
 * else the address. What arrives is tested, written to the cache, and opened from there. A cached
 * file that can't be opened is removed and fetched again. The list of loaded bundles holds weak
 * references, so a bundle lives as long as someone uses it. The cache has a folder for each bundle
 * name and in it a file for each version, whose time of writing tells when it was last asked for.
 */
#include "engine/assets/Bundles.h"

#include "engine/Loop.h"
#include "engine/assets/Download.h"
#include "engine/files/Files.h"

#include <zlib.h>

#include <exception>
#include <filesystem>
#include <map>

namespace engine {

namespace {

constexpr std::string_view LocalScheme = "file://";

struct Loaded {
    std::string name;
    BundleHash version;
    std::weak_ptr<Bundle> bundle;
};
std::vector<Loaded> loaded;
// The largest value stands for no limit, and Trim then doesn't even look at the folder.
int64_t mostBytes = INT64_MAX;

std::filesystem::path CacheFolder()
{
    return Files::DataFolder() / "bundles";
}

// Every version has a file in its bundle's folder.
std::filesystem::path FolderOf(std::string_view name)
{
    // Names for which Files::Inside gives no path share one folder.
    return Files::Inside(CacheFolder(), name).value_or(CacheFolder() / "unnamed");
}

std::filesystem::path FileOf(std::string_view name, const BundleHash& version)
{
    return FolderOf(name) / version.Text();
}

std::string NameInCache(std::string_view address)
{
    // The query goes first, as it may hold slashes itself: "ui/menu?from=a/b" becomes "menu".
    address = address.substr(0, address.find('?'));
    return std::string(address.substr(address.rfind('/') + 1));
}

}

int64_t BundleRequest::Received() const
{
    // The download's callback holds this request, so a strong pointer back would keep both alive.
    // Once the download is gone this gives 0.
    const auto running = download.lock();
    return running ? running->Received() : 0;
}

void BundleRequest::Open(const std::function<std::shared_ptr<Bundle>()>& open)
{
    // Ends the request either way. If open throws, nothing has been added to the list, the file
    // leaves the cache, and error tells why.
    try {
        // Another request for it may have been faster.
        bundle = Bundles::FindLoaded(name, version);
        if (!bundle) loaded.push_back({name, version, bundle = open()});
    } catch (const std::exception& broken) {
        error = broken.what();
        Bundles::Remove(name, version);
    }
    done = true;
}

void BundleRequest::Keep(std::string bytes)
{
    // Tested before writing, so that bytes with a wrong checksum don't reach the cache.
    if (checksum != 0 && checksum != crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()))
        return Fail("the bundle's checksum is wrong");
    const std::filesystem::path file = FileOf(name, version);
    const bool written = Files::Write(file, bytes);
    // The new file is spared even when it alone exceeds the limit, because it is opened next. If
    // it couldn't be written, the bundle is opened from memory instead.
    Bundles::Trim(file);
    Open([&] { return written ? Bundle::OpenFile(file, name) : Bundle::Open(std::move(bytes), name); });
}

void BundleRequest::Fail(std::string reason)
{
    error = std::move(reason);
    done = true;
}

std::shared_ptr<BundleRequest> Bundles::Load(const std::string& address, const BundleHash& version, uint32_t checksum)
{
    auto request = std::make_shared<BundleRequest>();
    request->name = NameInCache(address);
    request->version = version;
    request->checksum = checksum;
    // Both ways hold the request until they end in Keep or Fail, even if the caller lets go of it.
    // A local file is read in the next frame's messages, so the caller has the request before it
    // is done.
    const auto fetch = [request, address] {
        if (address.starts_with(LocalScheme))
            Loop::Post([request, file = address.substr(LocalScheme.size())] {
                auto bytes = Files::Read(file);
                bytes ? request->Keep(std::move(*bytes)) : request->Fail("there is no file " + file);
            });
        else
            request->download = Download::Get(address, {}, [request](Download& download) {
                download.Error().empty() ? request->Keep(download.TakeBody()) : request->Fail(download.Error());
            });
    };
    if ((request->bundle = FindLoaded(request->name, version))) {
        request->done = true;
    } else if (!IsCached(request->name, version)) {
        fetch();
    } else {
        const std::filesystem::path file = FileOf(request->name, version);
        std::error_code error;
        // Marks the version as just used, since Trim removes the oldest files first. A failure
        // here is ignored: the file can still be opened.
        std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now(), error);
        Loop::Post([request, file, fetch] {
            request->Open([&] { return Bundle::OpenFile(file, request->name); });
            if (request->error.empty()) return;
            // It was damaged, and has left the cache.
            request->error.clear();
            // Open has set done, but the request goes on with the fetch.
            request->done = false;
            fetch();
        });
    }
    return request;
}

std::shared_ptr<Bundle> Bundles::FindLoaded(std::string_view name, const BundleHash& version)
{
    // A bundle that was unloaded while someone still holds it doesn't count, and is opened anew.
    for (const auto& each : loaded)
        if (each.name == name && each.version == version)
            if (auto bundle = each.bundle.lock(); bundle && bundle->IsLoaded()) return bundle;
    return nullptr;
}

void Bundles::RemoveDamaged(const Bundle& bundle)
{
    // Compares the objects themselves, so a bundle that was opened without a request matches
    // nothing here.
    for (const auto& each : loaded)
        if (each.bundle.lock().get() == &bundle) Remove(each.name, each.version);
}

std::vector<std::shared_ptr<Bundle>> Bundles::GetLoaded()
{
    // The one place where entries of vanished bundles leave the list. The strong pointers given
    // back keep the others alive during a search.
    std::erase_if(loaded, [](const Loaded& each) { return each.bundle.expired(); });
    std::vector<std::shared_ptr<Bundle>> bundles;
    for (const auto& each : loaded)
        bundles.push_back(each.bundle.lock());
    return bundles;
}

bool Bundles::IsCached(std::string_view name, const BundleHash& version)
{
    std::error_code error;
    return std::filesystem::exists(FileOf(name, version), error);
}

std::optional<std::string> Bundles::ReadCached(std::string_view name, const BundleHash& version)
{
    return Files::Read(FileOf(name, version));
}

void Bundles::Remove(std::string_view name, const BundleHash& version)
{
    std::error_code error;
    std::filesystem::remove(FileOf(name, version), error);
}

void Bundles::RemoveOthers(std::string_view name, const BundleHash& keep)
{
    std::error_code error;
    // With an error code, a folder that doesn't exist gives an empty loop instead of an exception.
    for (const auto& file : std::filesystem::directory_iterator(FolderOf(name), error))
        if (file.path().filename() != keep.Text()) std::filesystem::remove(file.path(), error);
}

void Bundles::RemoveAll(std::string_view name)
{
    std::error_code error;
    std::filesystem::remove_all(FolderOf(name), error);
}

void Bundles::Clear()
{
    std::error_code error;
    std::filesystem::remove_all(CacheFolder(), error);
}

void Bundles::SetMostBytes(int64_t bytes)
{
    mostBytes = bytes;
    // The new limit holds at once, and no file is spared.
    Trim({});
}

void Bundles::Trim(const std::filesystem::path& keep)
{
    if (mostBytes == INT64_MAX) return;
    std::error_code error;
    int64_t sum = 0;
    std::multimap<std::filesystem::file_time_type, std::filesystem::path> files; // the oldest first
    for (const auto& file : std::filesystem::recursive_directory_iterator(CacheFolder(), error)) {
        if (!file.is_regular_file(error)) continue;
        sum += int64_t(file.file_size(error));
        // The spared file counts in the sum but can't be chosen. A multimap, because several files
        // may have the same time.
        if (file.path() != keep) files.emplace(file.last_write_time(error), file.path());
    }
    for (const auto& [time, file] : files) {
        // With a limit of 100 and files of 50, 40 and 30, oldest first, the sum is 120; removing
        // the 50 leaves 70, and the rest stays.
        if (sum <= mostBytes) return;
        sum -= int64_t(std::filesystem::file_size(file, error));
        std::filesystem::remove(file, error);
    }
}

}
