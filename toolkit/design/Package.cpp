/*
 * Keeps the loaded packages in one table by name and finds the design, picture or text behind a
 * name. Add reads and furnishes a package before it enters the table; from then on designs are
 * plain lookups, while pictures are loaded on first request and cached in their package. Follow
 * takes an address apart, and Resolve builds one from a bare name. The table, the branch and the
 * strings are shared by the whole program without a lock, so calls must not overlap between
 * threads.
 */
#include "toolkit/design/Package.h"

#include "engine/assets/Bundle.h"
#include "engine/draw/Texture.h"
#include "toolkit/design/Furnish.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"

#include <fmt/format.h>

#include <stdexcept>
#include <unordered_map>

namespace ui {

namespace {

// The text in a bundle that tells its designs.
constexpr std::string_view Description = "package";

std::string branch;
std::unordered_map<std::string, std::string> strings;

Package::Packages& Loaded()
{
    // The map lives on the heap and is never destroyed, so packages and their textures are not
    // torn down while the program exits.
    static auto& packages = *new Package::Packages;
    return packages;
}

}

const Package::Packages& Package::All()
{
    return Loaded();
}

Package* Package::Find(std::string_view name)
{
    const auto found = Loaded().find(name);
    return found == Loaded().end() ? nullptr : found->second.get();
}

void Package::Remove(std::string_view name)
{
    const auto found = Loaded().find(name);
    if (found != Loaded().end()) Loaded().erase(found);
}

Package& Package::Add(std::string_view text, std::string_view file)
{
    return Add(Design::Read(text, file));
}

Package& Package::Add(const Design& description)
{
    // Read comes first: when it throws, the table still holds the earlier package. The assignment
    // below destroys that one, and pointers into it die with it.
    auto package = std::make_unique<Package>();
    package->Read(description);
    auto& place = Loaded()[package->name];
    place = std::move(package);
    return *place;
}

Package& Package::Add(std::shared_ptr<engine::Bundle> bundle)
{
    const auto text = bundle->Get<engine::TextAsset>(Description);
    if (!text) throw std::runtime_error(fmt::format("{} holds no package of designs", bundle->Name()));
    Package& package = Add(text->bytes, bundle->Name());
    package.bundle = std::move(bundle);
    return package;
}

void Package::Reload(std::shared_ptr<engine::Bundle> from)
{
    // The same bundle keeps its cache. Another one drops only the loaded pictures; designs and
    // what the text says about pictures stay.
    if (from == bundle) return;
    bundle = std::move(from);
    pictures.clear();
}

// <package name="" needs="a b"> around its designs, or one design alone.
void Package::Read(const Design& description)
{
    // A lone design names its package in its own "package" attribute. Inside a package, a later
    // element replaces an earlier one of the same name.
    if (description.kind != "package") {
        name = description.Get("package");
        designs.emplace(description.Get("name"), description);
    } else {
        name = description.Get("name");
        for (std::string_view other : Split(description.Get("needs")))
            dependencies.emplace_back(other);
        for (const Design& each : description.children)
            if (each.kind == "picture")
                described[each.Get("name")] = each;
            else
                designs[each.Get("name")] = each;
    }
    for (auto& [resource, design] : designs)
        Furnish(design);
}

const Design* Package::GetDesign(std::string_view resource) const
{
    const auto found = designs.find(resource);
    return found == designs.end() ? nullptr : &found->second;
}

std::shared_ptr<const Package::Picture> Package::GetPicture(std::string_view resource) const
{
    // Misses are cached too, as a Picture with neither texture nor icon, so an unknown name is not
    // loaded again until the cache is cleared.
    auto known = pictures.find(resource);
    if (known == pictures.end())
        known = pictures.emplace(resource, std::make_shared<Picture>(LoadPicture(resource))).first;
    const auto& picture = known->second;
    return picture->texture || !picture->icon.empty() ? picture : nullptr;
}

void Package::ForgetHiddenPictures()
{
    constexpr int Own = 2; // the picture's and the bundle's
    for (auto& [name, package] : Loaded())
        std::erase_if(package->pictures, [&](const auto& known) {
            // Hidden means that only this cache holds the Picture and nobody beyond it and the
            // bundle holds the texture. Entries without a texture stay.
            const std::shared_ptr<const Picture>& picture = known.second;
            const bool isHidden = picture->texture && picture.use_count() == 1 && picture->texture.use_count() <= Own;
            if (isHidden) package->bundle->Forget(picture->texture);
            return isHidden;
        });
}

// <picture name="frame" middle="20 20 24 24"/> says which part of frame.png stretches; <picture name="gold" icon="coin"
// colour="accent"/> needs no file, nor does one with a path of its own.
Package::Picture Package::LoadPicture(std::string_view resource) const
{
    Picture picture;
    if (const auto found = described.find(resource); found != described.end()) {
        const Design& design = found->second;
        picture.icon = design.Has("path") ? design.Get("path") : Theme::FindIcon(design.Get("icon"));
        if (design.Has("colour")) picture.colour = ReadColour(design.Get("colour"));
        // Any other count of parts leaves the middle empty, and then the whole picture stretches.
        if (const auto parts = Split(design.Get("middle")); parts.size() == 4)
            picture.middle = {ReadNumber(parts[0]), ReadNumber(parts[1]), ReadNumber(parts[2]), ReadNumber(parts[3])};
    }
    if (!bundle) return picture;
    if (!branch.empty()) picture.texture = bundle->Get<engine::Texture>(fmt::format("{}@{}.png", resource, branch));
    if (!picture.texture) picture.texture = bundle->Get<engine::Texture>(fmt::format("{}.png", resource));
    return picture;
}

std::pair<Package*, std::string_view> Package::Follow(std::string_view address)
{
    if (address.starts_with("ui:")) address.remove_prefix(3);
    if (!address.starts_with("//")) return {};
    address.remove_prefix(2);
    const size_t slash = address.find('/');
    if (slash == address.npos) return {};
    return {Find(address.substr(0, slash)), address.substr(slash + 1)};
}

std::string Package::Resolve(const std::string& name, std::string_view package)
{
    if (name.empty() || name.find("//") != name.npos) return name;
    const Package* own = Find(package);
    return own && own->Has(name) ? fmt::format("ui://{}/{}", package, name) : name;
}

void Package::SetBranch(std::string value)
{
    // Cached pictures were chosen under the former branch, so they have to go.
    branch = std::move(value);
    for (auto& [name, package] : Loaded())
        package->pictures.clear();
}

void Package::SetStrings(std::string_view xml)
{
    strings.clear();
    if (xml.empty()) return;
    for (const Design& each : Design::Read(xml).children)
        strings[each.Get("name")] = each.text;
}

// The result is either the argument itself, which must outlive it, or an entry that the next
// SetStrings destroys.
const std::string& Package::Translate(const std::string& text)
{
    const auto found = strings.find(text);
    return found == strings.end() ? text : found->second;
}

}
