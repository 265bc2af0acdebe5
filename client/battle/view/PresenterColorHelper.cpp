#include "client/battle/view/PresenterColorHelper.h"

#include "client/battle/select/DiplomacyManager.h"

#include <array>
#include <cmath>
#include <map>
#include <tuple>

namespace {

Colour TintOf(DiplomacyType type)
{
    switch (type) {
    case DiplomacyType::Owner:
        return Colour::FromBytes(26, 85, 255);
    case DiplomacyType::Friend:
        return Colour::FromBytes(14, 178, 36);
    case DiplomacyType::Enemy:
    case DiplomacyType::Surrender:
        return Colour::FromBytes(189, 43, 43);
    default:
        return Colour::FromBytes(241, 255, 0);
    }
}

// Colours that nobody can tell apart count as one.
using Shade = std::array<int, 4>;
Shade ShadeOf(Colour colour)
{
    auto round = [](float channel) { return int(std::lround(channel * 255)); };
    return {round(colour.r), round(colour.g), round(colour.b), round(colour.a)};
}

using Key = std::tuple<std::shared_ptr<Material>, std::string_view, Shade>;
std::map<Key, std::shared_ptr<Material>>& Cache()
{
    static std::map<Key, std::shared_ptr<Material>> materials;
    return materials;
}

}

void PresenterColorHelper::ClearMaterialCache()
{
    Cache().clear();
}

std::shared_ptr<Material> PresenterColorHelper::GetShareMaterial(const std::shared_ptr<Material>& raw, const Look& look)
{
    auto& made = Cache()[{raw, look.shader, ShadeOf(look.tint)}];
    if (made) return made;
    made = std::make_shared<Material>(*raw);
    if (!look.shader.empty()) made->SetShader(Shader::Find(look.shader));
    made->SetColour(made->Has("_TintColor") ? "_TintColor" : "_Color", look.tint);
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
    tint = TintOf(type);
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
    if (isSpawning) return {"KT/TroopTransparent2", {1, 0, 0, 0.5f}};
    if (isBuilding) return {selected ? "Orlin/BuildingOutline" : "Orlin/Building", tint};
    if (selected) return {"Orlin/TroopOutline", tint};
    if (isInvisable) return {"Orlin/AlphaBlend", {1, 1, 1, 0.5f}};
    return {"Orlin/Troop", tint};
}

void PresenterColorHelper::Draw()
{
    const Look look = GetLook();
    for (const Part& part : _highlightRenderers)
        if (part.renderer) part.renderer->material = GetShareMaterial(part.raw, look);
    if (_circle.renderer) _circle.renderer->material = GetShareMaterial(_circle.raw, {{}, selected ? Colour() : tint});
}

void PresenterColorHelper::Paint(Object& model, Colour colour)
{
    for (const Part& part : FindTinted(model))
        part.renderer->material = GetShareMaterial(part.raw, {{}, colour});
}
