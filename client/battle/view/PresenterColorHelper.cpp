/*
 * Chooses a material for each tintable renderer from the relation to its owner and a handful of
 * flags. Initilize collects the renderers with the materials they came with; after that each
 * change of relation or flag runs Draw, which asks GetLook for the look and GetShareMaterial for a
 * copy that has it. Copies are always made from the first material, never from the one worn now,
 * so looks don't pile up. Flags set before Initilize are kept and take effect when it draws.
 */
#include "client/battle/view/PresenterColorHelper.h"

#include "client/battle/objects/DiplomacyManager.h"

#include <array>
#include <cmath>
#include <map>
#include <tuple>

namespace {

// Of each relation: for models, for what glows on selected buildings, and for icons that stand for them from afar.
struct Palette {
    Colour tint, glow, icon;
};

const Palette& PaletteOf(DiplomacyType type)
{
    constexpr auto rgb = [](uint8_t r, uint8_t g, uint8_t b) { return Colour::FromBytes(r, g, b); };
    // An alpha of 90 out of 255 is about 0.35.
    constexpr auto faint = [](uint8_t r, uint8_t g, uint8_t b) { return Colour::FromBytes(r, g, b, 90); };
    static const Palette blue{rgb(26, 85, 255), faint(0, 15, 124), rgb(0, 53, 206)};
    static const Palette green{rgb(14, 178, 36), faint(2, 66, 12), rgb(0, 148, 44)};
    static const Palette red{rgb(189, 43, 43), faint(111, 0, 0), rgb(148, 0, 0)};
    static const Palette yellow{rgb(241, 255, 0), faint(38, 18, 9), rgb(231, 196, 0)};
    // One who surrenders keeps the enemy's red; every relation not named here is yellow.
    switch (type) {
    case DiplomacyType::Owner:
        return blue;
    case DiplomacyType::Friend:
        return green;
    case DiplomacyType::Enemy:
    case DiplomacyType::Surrender:
        return red;
    default:
        return yellow;
    }
}

// Colours that nobody can tell apart count as one.
using Shade = std::array<int, 4>;
Shade ShadeOf(Colour colour)
{
    // Channels become whole steps from 0 to 255: 0.5 gives 127.5 and so 128. Whole numbers also
    // make the key exact to compare.
    auto round = [](float channel) { return int(std::lround(channel * 255)); };
    return {round(colour.r), round(colour.g), round(colour.b), round(colour.a)};
}

using Key = std::tuple<std::shared_ptr<Material>, std::string_view, Shade, std::optional<Shade>>;
// The key shares ownership of the raw material, so its address can't pass to another one while the
// entry lives. The shader's name is only a view, so it must point to text that lasts, such as a
// literal. Light is not part of the key: looks that differ in nothing else share one material.
std::map<Key, std::shared_ptr<Material>>& Cache()
{
    static std::map<Key, std::shared_ptr<Material>> materials;
    return materials;
}

// What stands for a facility from afar.
bool IsSign(const Ref<Object>& object)
{
    return object && (object->Name() == "icon" || object->Name().starts_with("facilityIcon"));
}

}

void PresenterColorHelper::ClearMaterialCache()
{
    // Renderers keep the materials they wear; only later requests make new ones.
    Cache().clear();
}

std::shared_ptr<Material> PresenterColorHelper::GetShareMaterial(const std::shared_ptr<Material>& raw, const Look& look)
{
    const auto glow = look.glow ? std::optional(ShadeOf(*look.glow)) : std::nullopt;
    // A miss puts an empty entry into the map, and the reference lets the code below fill it in
    // place.
    auto& made = Cache()[{raw, look.shader, ShadeOf(look.tint), glow}];
    if (made) return made;
    // A copy, since other models may use the raw one.
    made = std::make_shared<Material>(*raw);
    if (!look.shader.empty()) made->SetShader(Shader::Find(look.shader));
    made->SetColour(made->Has("_TintColor") ? "_TintColor" : "_Color", look.tint);
    // Selected units show it all round.
    if (look.glow) made->SetColour(made->Has("_Outline") ? "_Outline" : "_Highlight", *look.glow);
    if (look.light > 0 && made->Has("_Light")) made->SetNumber("_Light", look.light);
    return made;
}

std::vector<PresenterColorHelper::Part> PresenterColorHelper::FindTinted(Object& model)
{
    std::vector<Part> parts;
    for (const auto& renderer : model.GetAllBelow<Renderer>(true)) {
        // What has no tint keeps its material through all looks.
        if (!renderer->material || !renderer->material->Has("_TintColor")) continue;
        Object& object = renderer->Owner();
        // The material worn now is recorded as the raw one, so this must run before Draw replaces
        // it. The renderer may sit on the sign itself or right below it.
        parts.push_back({renderer, renderer->material, IsSign(&object) || IsSign(object.Parent())});
    }
    return parts;
}

void PresenterColorHelper::Initilize(Object& model, Ref<Renderer> circle, bool building)
{
    _isBuilding = building;
    _allRenderers = model.GetAllBelow<Renderer>(true);
    std::erase_if(_allRenderers, [](const Ref<Renderer>& each) {
        return each->Owner().Name() == "cityicon" || each->Owner().Name() == "time";
    });
    _highlightRenderers = FindTinted(model);
    if (circle && circle->material) _circle = {circle, circle->material};
    if (const Ref<Object> icon = model.Find("icon")) _icon = icon->GetBelow<Renderer>(true);
    Draw();
}

Colour PresenterColorHelper::TintColor() const
{
    return PaletteOf(_type).tint;
}

void PresenterColorHelper::ShowAll(bool show)
{
    for (const auto& renderer : _allRenderers)
        if (renderer) renderer->enabled = show;
}

void PresenterColorHelper::SetTintColor(DiplomacyType value)
{
    _type = value;
    Draw();
}

void PresenterColorHelper::Change(bool& flag, bool value)
{
    // A value that is already set costs nothing, so callers may repeat it freely.
    if (flag == value) return;
    flag = value;
    Draw();
}

PresenterColorHelper::Look PresenterColorHelper::GetLook(const Part& part) const
{
    const Palette& palette = PaletteOf(_type);
    // The first match wins, so the order is the rank: what is being made looks so even when
    // selected, and a selected unit in hiding shows its outline rather than the covert look. Signs
    // skip this one and stay readable.
    if (_isSpawning && !part.isSign) return {"KT/TroopTransparent2", {1, 0, 0, 0.5f}, {}, 0.1f};
    if (_isBuilding) {
        const char* shader = _selected ? "Orlin/BuildingOutline" : "Orlin/Building";
        // The far icon has its own darker colour, and a fixed dark glow instead of the relation's.
        if (part.renderer == _icon) return {shader, palette.icon, Colour{0.1f, 0.1f, 0.1f, 1}};
        return {shader, palette.tint, palette.glow};
    }
    // Comes before the outline, which a sunken unit must not get.
    if (_selected && _isSunken) return {"Orlin/Troop", Colour()};
    // The owner's colour moves from the body to the outline.
    if (_selected) return {"Orlin/TroopOutline", Colour(), palette.tint};
    if (_isCovert) return {"Orlin/TroopCovert", {0, 0.5f, 1, 1}};
    if (isInvisable) return {"Orlin/AlphaBlend", {1, 1, 1, 0.5f}};
    return {"Orlin/Troop", _isPlain ? Colour() : palette.tint};
}

void PresenterColorHelper::Draw()
{
    for (const Part& part : _highlightRenderers)
        if (part.renderer) part.renderer->material = GetShareMaterial(part.raw, GetLook(part));
    // An empty shader name leaves the circle its own. It shows the owner's colour only while not
    // selected.
    if (_circle.renderer)
        _circle.renderer->material = GetShareMaterial(_circle.raw, {{}, _selected ? Colour() : TintColor()});
}

void PresenterColorHelper::Paint(Object& model, Colour colour)
{
    // Parts that have the colour already need no copy.
    for (const Part& part : FindTinted(model))
        if (part.raw->GetColour("_TintColor") != colour) part.renderer->material = Tinted(part.raw, colour);
}
