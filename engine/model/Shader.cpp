#include "engine/model/Shader.h"

#include "engine/Log.h"
#include "engine/assets/Bundles.h"
#include "engine/maths/Colour.h"
#include "engine/model/TextLines.h"

#include <algorithm>
#include <map>

namespace engine {

namespace {

[[maybe_unused]] const bool isShaderKnown = [] {
    Bundle::AddKind<Shader>(
        ".shader", [](const std::string& bytes, const std::string&) { return std::make_shared<Shader>(bytes); });
    return true;
}();

struct RoleName {
    std::string_view word;
    Shader::Role role;
};
constexpr RoleName Roles[] = {
    {"tint", Shader::Role::Tint},   {"team", Shader::Role::Team},       {"glow", Shader::Role::Glow},
    {"light", Shader::Role::Light}, {"picture", Shader::Role::Picture}, {"reach", Shader::Role::Reach},
    {"flash", Shader::Role::Flash}, {"colour", Shader::Role::Colour},   {"number", Shader::Role::Number},
};

}

Shader::Shader(std::string_view text)
{
    for (TextLine line : TextLines(text)) {
        const std::string_view word = line.Word();
        if (word == "lit") {
            lit = true;
        } else if (word == "over" || word == "add") {
            blend = word == "over" ? Blend::Over : Blend::Add;
        } else if (word == "front") {
            front = true;
        } else if (word == "nearer") {
            nearer = line.Number();
        } else if (word == "sides") {
            sides = true;
        } else if (word == "soft") {
            soft = true;
        } else if (word == "outline") {
            outlineWidth = line.Number();
            outline = line.Colour();
        } else if (word == "grain") {
            grain = line.Number();
            grainSize = line.Number();
        } else if (word == "order") {
            order = static_cast<int>(line.Number());
        } else {
            const auto role = std::ranges::find(Roles, word, &RoleName::word);
            if (role == std::end(Roles)) line.Fail("means nothing to a shader");
            Property property{role->role, std::string(line.Word())};
            if (property.IsNumber())
                property.value = Vector4(line.Number());
            else if (role->role != Role::Picture)
                property.value = line.Colour();
            properties.push_back(std::move(property));
        }
    }
    if (order == 0) order = blend != Blend::None ? 3000 : outlineWidth > 0 ? 2500 : 2000;
}

std::shared_ptr<Shader> Shader::Find(std::string_view name)
{
    // Asked for by name at every change of a unit's look.
    static auto& found = *new std::map<std::string, std::weak_ptr<Shader>, std::less<>>;
    const auto place = found.find(name);
    if (place != found.end())
        if (auto shader = place->second.lock()) return shader;
    auto shader = Bundles::FindAsset<Shader>(name);
    if (shader)
        found[std::string(name)] = shader;
    else
        Log::Once(LogLevel::Warning, "there is no shader " + std::string(name));
    return shader;
}

const Shader::Property* Shader::FindProperty(std::string_view name) const
{
    const auto found = std::ranges::find(properties, name, &Property::name);
    return found == properties.end() ? nullptr : &*found;
}

}
