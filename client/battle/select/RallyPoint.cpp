/*
 * Shows a flag at the gathering place and a line to it from the base. Show loads both models when
 * first needed and keeps them, and from then on they are only moved, coloured and switched on or
 * off.
 */
#include "client/battle/select/RallyPoint.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "client/core/loading/ResourceLoader.h"
#include "engine/assets/Prefab.h"
#include "engine/model/Ribbon.h"

static constexpr float Height = 0.6f; // over the ground

static Ref<Object> Load(const std::string& bundle, const std::string& name)
{
    const auto model = ResourceLoader::LoadFromKernelBundle<Prefab>(bundle, name);
    return model ? model->Make() : Ref<Object>();
}

void RallyPoint::Show(const PickInfo& building, const Vector2D& place, bool valid)
{
    if (place == Vector2D()) return Hide();
    // A model that can't be loaded stays null and is tried again next time, while the other one
    // still shows.
    if (!_flag) _flag = Load("Package_ActiveItems", "rallyPoint_model.prefab");
    if (!_way) _way = Load("Package_UI", "MovePathArrow.prefab");
    const Vector3 from = building.LogicPos(), to(place.x, 0, place.y);
    const Colour colour = valid ? Colour::FromBytes(25, 44, 214) : Colour::FromBytes(214, 25, 25);
    if (_flag) {
        _flag->SetPosition(to);
        if (const auto ring = _flag->FindFirst("lanquan_model"); ring && ring->GetBelow<Renderer>(true))
            ring->GetBelow<Renderer>(true)->OwnMaterial()->SetColour("_Color", colour);
    }
    if (const auto line = _way ? _way->GetBelow<Ribbon>(true) : Ref<Ribbon>()) {
        // Both ends take the same height, whatever the building's own is.
        const Vector3 points[] = {{from.x, Height, from.z}, {to.x, Height, to.z}};
        line->SetPoints(points);
    }
    _isShown = true;
    // Makes the new _isShown take effect now, and not only when the layer next changes.
    SetLayer(TerrainCamera::Instance()->LayerIndex());
}

void RallyPoint::Hide()
{
    _isShown = false;
    // With _isShown false, both go off whatever layer is passed.
    SetLayer(0);
}

void RallyPoint::SetLayer(int32_t layer)
{
    for (const Ref<Object>& each : {_flag, _way})
        if (each) each->SetActive(_isShown && Zoom::IsNear(layer));
}
