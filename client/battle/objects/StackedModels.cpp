/*
 * Hides units that stand on a like one already shown, and remembers each with the unit that stands
 * for it. Both arrow keys first show everything again; the left one then builds the list anew.
 * Update gives up single pairs once they no longer hold.
 */
#include "client/battle/objects/StackedModels.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/IPresenter.h"
#include "engine/device/Device.h"
#include "engine/draw/Window.h"

#include <algorithm>
#include <cmath>

static constexpr float Apart = 1; // logic units

void StackedModels::Start()
{
    Device::OtherKey().Add(this, &StackedModels::OnKey);
}

void StackedModels::OnKey(Key key)
{
    if (!Zoom::IsNear() || (key != Key::Left && key != Key::Right)) return;
    // The exchange empties the list before anything is shown, so a second press on the left key
    // starts afresh.
    for (const Hidden& each : std::exchange(_hidden, {}))
        each.Show();
    if (key == Key::Left) Hide();
}

static bool AreStacked(const Actor& one, const Actor& other)
{
    const Vector2D &place = one.ServerPosLogic(), &otherPlace = other.ServerPosLogic();
    // Units at (10, 10) and (10.6, 10.6) are about 0.85 apart and count as stacked; at (10, 10)
    // and (11, 10) the distance is 1, which is no longer below Apart.
    return one.PlayerId() == other.PlayerId() && one.WeaponType() == other.WeaponType() &&
           std::hypot(place.x - otherPlace.x, place.y - otherPlace.y) < Apart;
}

static bool IsThere(const Actor& unit)
{
    return unit.IsVisible() && !unit.HasState(MapObjState::DEAD);
}

void StackedModels::Hide()
{
    std::vector<Actor*> shown;
    ActorManager::Instance()->ForeachActor([&](Actor& unit) {
        const Ref<IPresenter> model = unit.CurrentPresenter();
        if (unit.IsBuilding() || !IsThere(unit) || !model) return false;
        // Compares only with units that stay shown, so a hidden one never stands for another.
        const auto other = std::ranges::find_if(shown, [&](const Actor* each) { return AreStacked(unit, *each); });
        if (other == shown.end()) {
            shown.push_back(&unit);
            return false;
        }
        model->ShowModel(false);
        _hidden.push_back({&unit, *other});
        return false;
    });
}

void StackedModels::Update()
{
    std::erase_if(_hidden, [](const Hidden& each) {
        if (each.IsCovered()) return false;
        each.Show();
        return true;
    });
}

bool StackedModels::Hidden::IsCovered() const
{
    return unit && shown && IsThere(*shown) && glm::distance(unit->TransformPos(), shown->TransformPos()) < Apart;
}

void StackedModels::Hidden::Show() const
{
    // One that died or went out of view meanwhile stays hidden.
    if (const Ref<IPresenter> model = unit ? unit->CurrentPresenter() : Ref<IPresenter>())
        model->ShowModel(IsThere(*unit));
}
