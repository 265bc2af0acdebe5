#include "client/battle/view/PresenterColorHelper.h"

#include "client/battle/select/DiplomacyManager.h"

#include <array>
#include <cmath>
#include <map>
#include <tuple>

namespace {

struct Palette {
    Colour tint, highlight;
};

const Palette& PaletteOf(DiplomacyType type)
{
    static const Palette blue{Colour::FromBytes(26, 85, 255), Colour::FromBytes(0, 15, 124)};
    static const Palette green{Colour::FromBytes(14, 178, 36), Colour::FromBytes(2, 66, 12)};
    static const Palette yellow{Colour::FromBytes(241, 255, 0), Colour::FromBytes(38, 18, 9)};
    static const Palette red{Colour::FromBytes(189, 43, 43), Colour::FromBytes(111, 0, 0)};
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
    auto round = [](float channel) { return int(std::lround(channel * 255)); };
    return {round(colour.r), round(colour.g), round(colour.b), round(colour.a)};
}

using Key = std::tuple<std::shared_ptr<Material>, std::string_view, Shade, Shade>;
std::map<Key, std::shared_ptr<Material>>& Cache()
{
    static std::map<Key, std::shared_ptr<Material>> materials;
    return materials;
}

}

PresenterColorHelper::PresenterColorHelper()
    : tint(PaletteOf(DiplomacyType::Neutral).tint), highlight(PaletteOf(DiplomacyType::Neutral).highlight)
{
}

void PresenterColorHelper::ClearMaterialCache()
{
    Cache().clear();
}

std::shared_ptr<Material> PresenterColorHelper::GetShareMaterial(const std::shared_ptr<Material>& raw, const Look& look)
{
    auto& made = Cache()[{raw, look.shader, ShadeOf(look.tint), ShadeOf(look.highlight)}];
    if (made) return made;
    made = std::make_shared<Material>(*raw);
    if (!look.shader.empty()) made->SetShader(Shader::Find(look.shader));
    made->SetColour(made->Has("_TintColor") ? "_TintColor" : "_Color", look.tint);
    if (made->Has("_Highlight")) made->SetColour("_Highlight", look.highlight);
    return made;
}

std::vector<PresenterColorHelper::Part> PresenterColorHelper::FindTinted(Object& model)
{
    std::vector<Part> parts;
    for (const auto& renderer : model.GetAllBelow<Renderer>(true))
        if (renderer->material && renderer->material->Has("_TintColor"))
            parts.push_back({renderer, renderer->material});
    return parts;
}

void PresenterColorHelper::Initilize(Object& model, Ref<Renderer> circle, bool building)
{
    _allRenderers = model.GetAllBelow<Renderer>(true);
    _highlightRenderers = FindTinted(model);
    if (circle && circle->material) _circle = {circle, circle->material};
    isBuilding = building;
    Draw();
}

void PresenterColorHelper::ShowAll(bool show)
{
    for (const auto& renderer : _allRenderers)
        if (renderer) renderer->enabled = show;
}

void PresenterColorHelper::SetTintColor(DiplomacyType type)
{
    tint = PaletteOf(type).tint;
    highlight = PaletteOf(type).highlight;
    Draw();
}

void PresenterColorHelper::Change(bool& flag, bool value)
{
    if (flag == value) return;
    flag = value;
    Draw();
}

PresenterColorHelper::Look PresenterColorHelper::GetLook() const
{
    if (isSpawning) return {"KT/TroopTransparent2", {1, 0, 0, 0.5f}, {}};
    if (isBuilding) return {selected ? "Orlin/BuildingOutline" : "Orlin/Building", tint, highlight};
    if (selected) return {"Orlin/TroopOutline", tint, highlight};
    if (isInvisable) return {"Orlin/AlphaBlend", {1, 1, 1, 0.5f}, {}};
    return {"Orlin/Troop", tint, {0, 0, 0}};
}

void PresenterColorHelper::Draw()
{
    const Look look = GetLook();
    for (const Part& part : _highlightRenderers)
        if (part.renderer) part.renderer->material = GetShareMaterial(part.raw, look);
    if (_circle.renderer)
        _circle.renderer->material = GetShareMaterial(_circle.raw, {{}, selected ? Colour() : tint, {}});
}

void PresenterColorHelper::Paint(Object& model, Colour colour)
{
    for (const Part& part : FindTinted(model))
        part.renderer->material = GetShareMaterial(part.raw, {{}, colour, {0, 0, 0}});
}
