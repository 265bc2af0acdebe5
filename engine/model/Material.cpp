/*
 * Keeps values by name beside a shader and folds them into one Look that drawing code can read
 * without searching. The setters store a value through Change and then call Update, which walks
 * the shader's properties and builds the look anew. Reading by name goes through the shader first:
 * a property it has gives the stored value, or else the shader's own. Read builds a material from
 * text with the same setters, so its look is ready when it returns.
 */
#include "engine/model/Material.h"

#include "engine/Log.h"
#include "engine/assets/Bundles.h"
#include "engine/draw/Texture.h"
#include "engine/model/TextLines.h"

#include <algorithm>

namespace engine {

namespace {

// The constant is there for its initialiser, which makes the kind known to Bundle while static
// objects are set up.
[[maybe_unused]] const bool isMaterialKnown = [] {
    Bundle::AddKind<Material>(".mat",
                              [](const std::string& bytes, const std::string&) { return Material::Read(bytes); });
    return true;
}();

Colour ToColour(Vector4 value)
{
    return {value.r, value.g, value.b, value.a};
}

}

Material::Material(std::shared_ptr<Shader> shader) : shader(std::move(shader))
{
    Update();
}

const std::shared_ptr<Material>& Material::Usual()
{
    // Made at the first call and never deleted, so it can still be used while other static objects
    // are destroyed at exit. All callers share it: a value set on it shows wherever it is used.
    static const auto& usual = *new std::shared_ptr<Material>(
        std::make_shared<Material>(std::make_shared<Shader>("lit\ntint _Color #FFFFFF")));
    return usual;
}

std::shared_ptr<Material> Material::Read(std::string_view text)
{
    std::vector<TextLine> lines = TextLines(text);
    if (lines.empty()) throw std::runtime_error("the material names no shader");
    auto material = std::make_shared<Material>(Shader::Find(lines[0].Word()));
    for (size_t i = 1; i < lines.size(); i++) {
        const std::string_view name = lines[i].Word();
        // A line whose name the shader doesn't have is skipped with its value unread, and so is
        // every line when there is no shader.
        const Shader::Property* property = material->shader ? material->shader->FindProperty(name) : nullptr;
        if (!property) continue;
        if (property->role == Shader::Role::Picture)
            material->SetTexture(name, Bundles::FindAsset<Texture>(lines[i].Word()));
        else if (property->IsNumber())
            material->SetNumber(name, lines[i].Number());
        else
            material->SetColour(name, ToColour(lines[i].Colour()));
    }
    return material;
}

void Material::SetShader(std::shared_ptr<Shader> value)
{
    shader = std::move(value);
    Update();
}

bool Material::Has(std::string_view name) const
{
    return shader && shader->FindProperty(name);
}

// Points into the list, so it holds only until Change adds another value and the list may move.
const Material::Value* Material::Find(std::string_view name) const
{
    const auto found = std::ranges::find(values, name, &Value::name);
    return found == values.end() ? nullptr : &*found;
}

Vector4 Material::Get(std::string_view name) const
{
    const Shader::Property* property = shader ? shader->FindProperty(name) : nullptr;
    // White would read as 1 for a number, so GetNumber asks Has first and gives 0.
    if (!property) return {1, 1, 1, 1};
    const Value* value = Find(name);
    return value ? value->value : property->value;
}

// Adds the name when it is new, without asking the shader. A value can therefore be set before the
// shader that has it.
Material::Value& Material::Change(std::string_view name)
{
    const auto found = std::ranges::find(values, name, &Value::name);
    return found == values.end() ? values.emplace_back(Value{std::string(name)}) : *found;
}

Colour Material::GetColour(std::string_view name) const
{
    return ToColour(Get(name));
}

void Material::SetColour(std::string_view name, Colour value)
{
    Change(name).value = {value.r, value.g, value.b, value.a};
    Update();
}

float Material::GetNumber(std::string_view name) const
{
    return Has(name) ? Get(name).x : 0;
}

void Material::SetNumber(std::string_view name, float value)
{
    // Fills all four parts with the number; GetNumber and Update read it back from x.
    Change(name).value = Vector4(value);
    Update();
}

std::shared_ptr<Texture> Material::GetTexture(std::string_view name) const
{
    const Value* value = Has(name) ? Find(name) : nullptr;
    return value ? value->texture : nullptr;
}

void Material::SetTexture(std::string_view name, std::shared_ptr<Texture> value)
{
    Change(name).texture = std::move(value);
    Update();
}

// The first property with that role wins. The name is a view into the shader's property and lasts
// no longer than that.
std::string_view Material::NameOf(Shader::Role role) const
{
    if (!shader) return {};
    const auto found = std::ranges::find(shader->properties, role, &Shader::Property::role);
    return found == shader->properties.end() ? std::string_view() : found->name;
}

Colour Material::GetMainColour() const
{
    return GetColour(NameOf(Shader::Role::Tint));
}

void Material::SetMainColour(Colour value)
{
    // Without this check a shader that has no tint would leave a value without a name in the list.
    if (const std::string_view name = NameOf(Shader::Role::Tint); !name.empty()) SetColour(name, value);
}

std::shared_ptr<Texture> Material::GetMainTexture() const
{
    return GetTexture(NameOf(Shader::Role::Picture));
}

void Material::SetMainTexture(std::shared_ptr<Texture> value)
{
    if (const std::string_view name = NameOf(Shader::Role::Picture); !name.empty()) SetTexture(name, std::move(value));
}

// Starts from an empty look, so nothing of an earlier shader stays behind. Whatever changes the
// shader or a value has to call this afterwards, or drawing goes on with the old look.
void Material::Update()
{
    look = {};
    if (!shader) return;
    for (const Shader::Property& property : shader->properties) {
        const Vector4 value = Get(property.name);
        switch (property.role) {
        case Shader::Role::Tint:
            // Several tints multiply: 0.5 and 0.5 come to 0.25. For the other roles the last
            // property counts.
            look.tint *= value;
            break;
        case Shader::Role::Team:
            look.team = value;
            break;
        case Shader::Role::Glow:
            look.glow = value;
            break;
        case Shader::Role::Light:
            look.light = value.x;
            break;
        case Shader::Role::Reach:
            look.reach = value.x;
            break;
        case Shader::Role::Flash:
            look.flash = value.x;
            break;
        case Shader::Role::Picture:
            // A bare pointer, kept alive by the shared one in the list. SetTexture replaces both
            // in one call.
            look.picture = GetTexture(property.name).get();
            break;
        default:
            break;
        }
    }
}

}
