#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"
#include "toolkit/design/Design.h"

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
    // Throws when the bundle holds no package. Another of the same name gives way to it.
    static Package& Add(std::shared_ptr<engine::Bundle> bundle);
    // Straight from the text of its designs.
    static Package& Add(std::string_view text, std::string_view file = {});
    static Package& Add(const Design& description);
    static Package* Find(std::string_view name);
    static void Remove(std::string_view name);
    using Packages = std::map<std::string, std::unique_ptr<Package>, std::less<>>;
    static const Packages& All();

    const std::string& GetName() const { return name; }
    // Packages that its designs need.
    const std::vector<std::string>& GetDependencies() const { return dependencies; }
    // Whether it came from a bundle, or from the client's own resources.
    bool IsFromBundle() const { return bundle != nullptr; }
    // Pictures are read anew from this bundle.
    void Reload(std::shared_ptr<engine::Bundle> bundle);

    // A design or a picture.
    bool Has(std::string_view resource) const { return GetDesign(resource) || GetPicture(resource); }
    const Design* GetDesign(std::string_view resource) const;

    struct Picture {
        std::shared_ptr<engine::Texture> texture;
        // The part that stretches; empty when all of it does.
        engine::Rect middle;
        // Or a shape of one colour.
        std::string icon;
        engine::Colour colour;
    };
    // Whoever shows it may outlive the package. None when there is no such picture.
    std::shared_ptr<const Picture> GetPicture(std::string_view resource) const;
    // Pixels take much memory: those that nobody shows any more are read anew when they are needed.
    static void ForgetHiddenPictures();

    // The package and the resource that an address names; none when it is no address.
    static std::pair<Package*, std::string_view> Follow(std::string_view address);
    // What a design calls "flag" is the package's own resource of that name, or else an icon of the theme.
    static std::string Resolve(const std::string& name, std::string_view package);

    // Pictures with the name of a language behind an "@" are taken before the others.
    static void SetBranch(std::string branch);
    // Texts of designs are keys of these: <strings><string name="FRIEND_ADD">Add</string></strings>. Empty for none.
    static void SetStrings(std::string_view xml);
    // The text of a key, or the text itself when it is none.
    static const std::string& Translate(const std::string& text);

private:
    void Read(const Design& description);
    Picture LoadPicture(std::string_view resource) const;

    std::string name;
    std::vector<std::string> dependencies;
    std::map<std::string, Design, std::less<>> designs;
    // What its text says about pictures.
    std::map<std::string, Design, std::less<>> described;
    mutable std::map<std::string, std::shared_ptr<const Picture>, std::less<>> pictures;
    std::shared_ptr<engine::Bundle> bundle;
};

}
