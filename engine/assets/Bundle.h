#pragma once

#include "engine/assets/Asset.h"
#include "engine/assets/BundleHash.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace engine {

// Assets in one zip file. Each is read when it is first asked for, and kept until the bundle is unloaded.
class Bundle {
public:
    // Turns the bytes of a file into an asset, or gives none when they are broken.
    using Reader = std::function<std::shared_ptr<Asset>(const std::string& bytes, const std::string& name)>;
    // Tells how to read the files with an ending (".png") as a kind of asset. Before the first bundle is opened.
    template <class T>
    static void AddKind(std::string ending, Reader reader)
    {
        AddKind(std::move(ending), typeid(T), std::move(reader));
    }

    // Both throw when it is no zip file.
    static std::shared_ptr<Bundle> Open(std::string bytes, std::string name = {});
    static std::shared_ptr<Bundle> OpenFile(const std::filesystem::path& file, std::string name = {});
    ~Bundle();
    bool IsLoaded() const { return archive != nullptr; }

    const std::string& Name() const { return name; }
    // Paths of all files, in their order.
    const std::vector<std::string>& Files() const { return files; }

    // By name with or without folders and ending, in any case of letters. An asset of another kind counts as absent.
    template <class T>
    std::shared_ptr<T> Get(std::string_view name)
    {
        return std::static_pointer_cast<T>(Get(name, typeid(T)));
    }

    // It is read anew when it is asked for again.
    void Forget(const std::shared_ptr<Asset>& asset) { std::ranges::replace(assets, asset, nullptr); }
    // Forgets everything that was read from it and closes the file. What is still in use elsewhere lives on there.
    void Unload();

private:
    struct Archive;

    explicit Bundle(std::string name, std::unique_ptr<Archive> opened);
    static void AddKind(std::string ending, std::type_index kind, Reader reader);
    std::shared_ptr<Asset> Get(std::string_view name, std::type_index kind);
    std::shared_ptr<Asset> Read(size_t index, const Reader& read);

    std::string name;
    std::vector<std::string> files;
    // The same in small letters, and where each name that asks for one stands among them.
    std::vector<std::string> keys;
    std::unordered_map<std::string_view, std::vector<size_t>> places;
    std::vector<std::shared_ptr<Asset>> assets;
    std::unique_ptr<Archive> archive;
};

// What works before any bundle is there: assets that the client brings along.
class BuiltIn {
public:
    static void Add(std::shared_ptr<Bundle> bundle);
    template <class T>
    static std::shared_ptr<T> Get(std::string_view name)
    {
        for (const auto& bundle : bundles)
            if (auto asset = bundle->Get<T>(name)) return asset;
        return nullptr;
    }

private:
    static std::vector<std::shared_ptr<Bundle>> bundles;
};

}
