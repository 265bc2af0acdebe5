/*
 * Turns an object's state into what is seen: position, rotation, model, visibility and effects.
 * Setters compare with the stored value where a repeat would trouble the behaviours, then pass the
 * change on to them. Visibility has two sources, exposure and piling up, joined in
 * UpdateVisibleState. Dying and policy effects run as routines over several frames.
 */
#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/map/Common.h"
#include "client/battle/objects/Actor.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/GameSwitches.h"
#include "config/tables/policy.h"
#include "config/tables/weapon.h"
#include "engine/ProfileScope.h"

#include <algorithm>

// How an object is seen: where it stands, which model it has, and who sees it.

void Actor::SetTransformPos(Vector3 position)
{
    Owner().SetPosition(position);
    _transPos = position;
    // Told last, so that the grid files the object by its new place.
    ActorManager::Instance()->OnActorMoved(*this);
}

// From near, aircraft fly lower: they would be over the picture.
float Actor::Altitude() const
{
    constexpr float LowestFlight = 12, InPicture = 0.23f; // logic units; of the camera's height
    const auto camera = _altitude > 0 ? TerrainCamera::Instance() : nullptr;
    // For an _altitude of 30, a camera at 100 gives 23, one at 40 gives 12 instead of 9.2, and one
    // at 200 gives 30.
    return camera ? std::clamp(camera->Owner().Position().y * InPicture, LowestFlight, _altitude) : _altitude;
}

void Actor::SetTransformRot(Quaternion rotation)
{
    if (rotation == _transRot) return;
    if (!_presenter || !_presenter->Turn(rotation)) Owner().SetRotation(rotation);
    _transRot = rotation;
}

void Actor::BeginPathAt(const Vector2D& point)
{
    _attr.destList.insert(_attr.destList.begin(), point);
}

void Actor::SetCurrentPresenter(Ref<IPresenter> presenter)
{
    const ProfileScope scope("Actor.SetCurrentPresenter");
    if (presenter == _presenter) return;
    _presenter = presenter;
    // A new model has not had the earlier turns, so it gets the current one; if it does not take
    // it, the owner is turned.
    if (_presenter && !_presenter->Turn(_transRot)) Owner().SetRotation(_transRot);
    ForBehaviours([](IActorBehaviour& each) { each.OnModelChanged(); });
}

void Actor::SetExposed(bool exposed)
{
    _exposed = exposed;
    UpdateVisibleState();
}

void Actor::SetPileUp(bool pileUp)
{
    _pileUp = pileUp;
    // Those that were never seen come one by one, with the scouts' rounds: each needs a model.
    if (pileUp || _presenter) UpdateVisibleState();
}

void Actor::UpdateVisibleState()
{
    const ProfileScope scope("Actor.UpdateVisibleState");
    // Piling up hides troops only; buildings stay visible from afar.
    const bool visible = _exposed && !(_pileUp && IsTroop());
    if (visible == _isVisible) return;
    _isVisible = visible;
    ForBehaviours([visible](IActorBehaviour& each) { each.HandleOnVisible(visible); });
}

// A unit that can hide stays revealed for some seconds, which the server counts in whole ones.
void Actor::WatchInvisibility()
{
    if (_attr.invisibilityTime < 1 || !_config || _config->invisibility != 1) return;
    // A newer time replaces the old timer, which would otherwise end the reveal too early.
    _resetInvisibleTime.Stop();
    _resetInvisibleTime = After(_attr.invisibilityTime + 1.0, [this] {
        _attr.invisibilityTime = 0;
        ApplyChange();
    });
}

bool Actor::IsStartAmbush()
{
    // These early exits leave _isStarAmbush as it was, so IsEndAmbush can still find it set once
    // the attack has begun.
    if (HasState(MapObjState::ATTACK) || !_attr.destList.empty() || _attr.invisibilityTime > 0) return false;
    const float needed = GameUtils::Switch("eSneakAttackProgressTime", 80.0f);
    const auto& processes = _attr.objAttr.curState.processes;
    _isStarAmbush = std::ranges::any_of(processes, [&](auto& each) { return float(each.second->totalTime) > needed; });
    return _isStarAmbush;
}

bool Actor::IsEndAmbush()
{
    // Gives true once for each ambush: the exchange clears the flag, and only during an attack.
    return HasState(MapObjState::ATTACK) && std::exchange(_isStarAmbush, false);
}

void Actor::SetIsSelected(bool selected)
{
    if (selected == _isSelected) return;
    _isSelected = selected;
    OnSelected.Raise(selected);
    ForBehaviours([selected](IActorBehaviour& each) { each.HandleOnSelect(selected); });
}

Routine Actor::ProcessDying()
{
    ForBehaviours([](IActorBehaviour& each) { each.HandleOnDie(); });
    if (_presenter) {
        _presenter->PlayDying();
        co_await Seconds(Common::ACTOR_CORPSE_TIME);
    }
    // Must stay last, as it leads to RemoveActor, which destroys this object.
    ActorManager::Instance()->NotifyActorDie(Id());
}

void Actor::ShowPolicyEffect(const Policy& policy)
{
    // Only the address is queued, so the policy must outlive its turn.
    _policyQueue.push_back(&policy);
    if (!_corAddBuffEff.IsRunning()) _corAddBuffEff = StartRoutine(ShowAddBuffEff());
}

Routine Actor::ShowAddBuffEff()
{
    while (!_policyQueue.empty()) {
        const std::string effect = _policyQueue.front()->showEffect();
        _policyQueue.pop_front();
        if (!effect.empty() && effect != "icon" && Zoom::IsNear()) AddEffect("zhengce", effect, Owner());
        // The wait follows each entry, shown or not, so three policies take three seconds.
        co_await Seconds(1);
    }
}

void Actor::ExecuteDeathEvent()
{
    if (!IsFacilitiyBuilding() || !Zoom::IsNear()) return;
    PlaceEffect("Effect", IsCenterBuilding() ? "BUD_boom_b" : "BUD_boom_m", _transPos);
}
