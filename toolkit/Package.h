#pragma once

#include "toolkit/Component.h"
#include "toolkit/Design.h"
#include "toolkit/Picture.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Bundle;
class Texture;
}

namespace ui {

// Designs and pictures under one name. An address leads into it: "ui://package/name".
class Package {
public:
    // Throws when the bundle holds no package. Another of the same name takes the place of the old one.
    static Package& Add(std::shared_ptr<engine::Bundle> bundle);
    // Straight from a text, for tests and for the content compiler.
    static Package& Add(std::string_view description, std::string_view file = {});
    static Package* Find(std::string_view name);
    static void Remove(std::string_view name);
    static const std::map<std::string, std::unique_ptr<Package>, std::less<>>& All();

    const std::string& GetName() const { return name; }
    // Packages that its designs need.
    const std::vector<std::string>& GetDependencies() const { return dependencies; }
    // Whether it came from a bundle. Those from the client's own resources give way to one that does.
    bool IsFromBundle() const { return bundle != nullptr; }
    // Pictures are read anew from this bundle.
    void Reload(std::shared_ptr<engine::Bundle> bundle);

    bool Has(std::string_view resource) const;
    const Design* GetDesign(std::string_view resource) const;
    std::shared_ptr<engine::Texture> GetTexture(std::string_view resource);

    // None when there is no such design.
    Ref<ui::Component> Create(std::string_view resource);
    static Ref<ui::Component> CreateFrom(std::string_view address);

    // Pictures with the name of a language behind an "@" are taken before the others.
    static void SetBranch(std::string branch);
    // Texts of designs are keys of these: <strings><string name="FRIEND_ADD">Add</string></strings>. Empty for none.
    static void SetStrings(std::string_view xml);
    // The text of a key, or the text itself when it is none.
    static const std::string& Translate(const std::string& text);

private:
    Package() = default;

    std::string name;
    std::vector<std::string> dependencies;
    std::map<std::string, Design, std::less<>> designs;
    std::map<std::string, std::shared_ptr<engine::Texture>, std::less<>> textures;
    std::shared_ptr<engine::Bundle> bundle;
};

}
