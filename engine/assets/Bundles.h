#pragma once

#include "engine/assets/Bundle.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Download;

// A bundle on its way. A routine can wait for it: co_await request.
class BundleRequest {
public:
    bool IsDone() const { return done; }
    // Empty after success.
    const std::string& Error() const { return error; }
    const std::shared_ptr<Bundle>& Result() const { return bundle; }
    // 0 for what was in the cache.
    int64_t Received() const;

private:
    friend class Bundles;
    void Open(const std::function<std::shared_ptr<Bundle>()>& open);
    // Puts what has arrived into the cache and opens it.
    void Keep(std::string bytes);
    void Fail(std::string reason);

    std::string name;
    BundleHash version;
    uint32_t checksum = 0;
    std::weak_ptr<Download> download; // which holds this request, for its end
    std::shared_ptr<Bundle> bundle;
    std::string error;
    bool done = false;
};

// Bundles by address and version, kept on disk. The last part of the address is the bundle's name in the cache.
class Bundles {
public:
    // From the cache when this version is there. The address is one of a server or of a file ("file://"). The checksum
    // is the CRC-32 of the whole file, tested when it arrives; 0 tests nothing. A bundle that is loaded and held by
    // someone is given again.
    static std::shared_ptr<BundleRequest> Load(const std::string& address, const BundleHash& version,
                                               uint32_t checksum = 0);

    static bool IsCached(std::string_view name, const BundleHash& version);
    // The whole file as it arrived, for those who check it. None when it isn't in the cache.
    static std::optional<std::string> ReadCached(std::string_view name, const BundleHash& version);
    static void Remove(std::string_view name, const BundleHash& version);
    static void RemoveOthers(std::string_view name, const BundleHash& keep);
    static void RemoveAll(std::string_view name);
    static void Clear();
    // The version that a bundle was loaded from, if it came through the cache.
    static void RemoveDamaged(const Bundle& bundle);
    // What the cache may take of the disk: the versions that were not asked for the longest go first. No limit until
    // then.
    static void SetMostBytes(int64_t bytes);

    // In the loaded bundles, the first that was loaded first, then in what the client brings along.
    template <class T>
    static std::shared_ptr<T> FindAsset(std::string_view name)
    {
        for (const auto& loaded : GetLoaded())
            if (auto asset = loaded->Get<T>(name)) return asset;
        return BuiltIn::Get<T>(name);
    }

private:
    friend class BundleRequest;
    static void Trim(const std::filesystem::path& keep);
    static std::shared_ptr<Bundle> FindLoaded(std::string_view name, const BundleHash& version);
    static std::vector<std::shared_ptr<Bundle>> GetLoaded();
};

}
