/*
 * Keeps an actor's tint, selection mark and floating panel in step with its state. The handlers
 * mostly read the actor afresh instead of relying on what the event says, so running one twice
 * does no harm. The panel is taken from the UI manager's cache when something first calls for it
 * and handed back when nothing does; a null reference means that none is held.
 */
#include "client/battle/objects/behaviours/BhSymbol.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/PanelActorHead.h"
#include "client/ui/panels/UIManager.h"
#include "engine/ProfileScope.h"

#include <algorithm>

void BhSymbol::Begin()
{
    UpdateTintColor();
    CheckNamePanel();
}

void BhSymbol::HandleOnChanged()
{
    // The gang is compared with that of the last tint, so other changes of the actor don't tint it
    // again.
    if (_actor.GangId() != _oldGangId) UpdateTintColor();
    CheckNamePanel();
}

void BhSymbol::HandleOnDiplomacyChange()
{
    UpdateTintColor();
    CheckNamePanel();
}

void BhSymbol::UpdateTintColor()
{
    _oldGangId = _actor.GangId();
    if (const auto presenter = _actor.CurrentPresenter()) presenter->SetTintColor(_actor.GetDiplomacy());
}

void BhSymbol::DrawSelected()
{
    const auto presenter = _actor.CurrentPresenter();
    if (!presenter) return;
    presenter->CheckInvisable(_actor);
    presenter->DrawSelected(_actor.IsSelected());
}

void BhSymbol::HandleOnSelect(bool)
{
    DrawSelected();
    CheckNamePanel();
}

void BhSymbol::OnModelChanged()
{
    UpdateTintColor();
    DrawSelected();
}

bool BhSymbol::NeedsNamePanel() const
{
    // The order decides: a dead or invisible actor gets no panel even when selected, while a
    // selected NPC gets one although NPCs are ruled out below.
    if (!_actor.IsVisible() || _actor.HasState(MapObjState::DEAD)) return false;
    if (_actor.IsSelected() || _actor.IsSpawn()) return true;
    if (_actor.Id().isNpc()) return false;
    constexpr int32_t told[] = {MapObjState::Repairing, MapObjState::Buiding, MapObjState::SpecialBehavior1,
                                MapObjState::SpecialBehavior2};
    const MapObjAttr& attr = _actor.Attr().objAttr;
    const auto& ground = _actor.Attr().terrainBuffs;
    // One reason is enough. Buffs count only on the player's own objects, and the ground only
    // while the camera is near.
    return !attr.curState.processes.empty() ||
           std::ranges::any_of(told, [&](int32_t n) { return _actor.HasState(n); }) ||
           (_actor.IsMy() && !(attr.buffs.empty() && attr.nbuffs.empty())) ||
           (_actor.IsFacilitiyBuilding() && attr.facilityAvailable != 0) ||
           (!ground.empty() && ground.front() >= 1 && Zoom::IsNear());
}

void BhSymbol::CheckNamePanel()
{
    const ProfileScope scope("BhSymbol.CheckNamePanel");
    if (!NeedsNamePanel()) return RemoveNamePanel();
    if (!_panelActorHead)
        _panelActorHead =
            UIManager::Instance()->AddSceneUIWithCache<PanelActorHead>(&_actor.Owner(), ui::Host::Space::World);
    // Also runs for a panel that is already there, which is how it learns of changes.
    if (_panelActorHead) _panelActorHead->SetData(_actor);
}

void BhSymbol::RemoveNamePanel()
{
    if (_panelActorHead) UIManager::Instance()->CloseSceneUIWithCache(_panelActorHead);
    _panelActorHead = nullptr;
}
