/*
 * Holds the selection, takes changes to it from taps, panels and the server, and tells listeners.
 * A new selection passes SetMultiSelections, where a waiting TapTaker may keep it, and then
 * Replace, which moves the marks and announces it. Each frame, Update brings the picks up to date
 * and then drops the dead ones. When nothing is left, the ground at the middle of the screen takes
 * their place.
 */
#include "client/battle/select/Selector.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/TouchManager.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/TapTaker.h"
#include "client/core/GameSwitches.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/Lists.h"
#include "engine/Clock.h"
#include "engine/device/Screen.h"

#include <algorithm>

static constexpr int32_t MAX_STATE_SYNC_CD = 60;

Ref<Selector> Selector::_instance;

void Selector::OnCreate()
{
    _instance = this;
    std::string seconds;
    // A missing or unreadable value leaves the default.
    if (GameUtils::TryGetValueInGameJson("STATE_SYNC_CD", seconds))
        STATE_SYNC_CD = config::ReadInt(seconds).value_or(STATE_SYNC_CD);
    _syncCD = static_cast<float>(STATE_SYNC_CD);
}

void Selector::Start()
{
    TouchManager& touches = *TouchManager::Instance();
    touches.OnClick.Add(this, &Selector::HandleSimpleTap);
    touches.OnDoubleClick.Add(this, &Selector::HandleDoubleTap);
    touches.OnLongPress.Add(this, &Selector::HandleLongTap);
    touches.OnSwipe.Add(this, &Selector::HandleSwipe);
    SocketWorker::AddProtListener<MapObjectsStateRes>(this, &Selector::OnMapObjectsStateRes);
    SocketWorker::AddProtListener<SysGangOfficeRep>(this, &Selector::OnSysGangOfficeRep);
    SocketWorker::AddProtListener<BuildingBaseRallyPointRep>(this, &Selector::OnBuildingBaseRallyPointRep);
    if (const auto actors = ActorManager::Instance()) actors->OnGone.Add(this, &Selector::OnGone);
    if (const auto camera = TerrainCamera::Instance()) camera->OnLayerChange.Add(this, &Selector::OnLayerChange);
}

void Selector::OnDestroy()
{
    _rallyPoint.Hide();
}

void Selector::Update()
{
    if (PickBlocked()) EndGestures();
    UpdateStates();
    // A wreck takes no orders.
    Drop([](const PickInfo& pick) {
        // A planned facility goes when its plan has gone. Plain ground meets neither condition and
        // stays, or the fallback to ground would be dropped again every frame.
        return pick.IsObject() ? ActorKind::MatchState(pick._state, MapObjState::DEAD) : pick.IsPlan() && !pick._plan;
    });
}

bool Selector::PickBlocked() const
{
    return !_enablePick || UIManager::Instance()->Popuping();
}

// --- The selection

bool Selector::SetMultiSelections(const std::vector<PickInfo>& picks, SelectedBy by)
{
    // The code below and Replace read the first pick.
    if (picks.empty()) return false;
    // While a taker waits, only taps get through to it. A panel's pick of an object tells it that
    // it was missed, and the selection stays as it is.
    if (auto taker = TapTaker::Current()) {
        if (by == SelectedBy::Panel && picks.front().IsObject() && taker->missed) taker->missed();
        if (by != SelectedBy::Tap) return false;
        // Copied out, because the taker is let go before the call.
        const auto take = taker->take;
        taker.reset(); // who ends with this tap may select anew
        if (take(picks)) return false;
    }
    // Raised while the old selection still stands.
    OnSelecting.Raise(picks);
    Replace(picks, by);
    return true;
}

void Selector::TurnTo(const PickInfo& pick)
{
    // A waiting taker would receive the pick or have it turned down.
    TapTaker::EndCurrent();
    SetMultiSelections({pick});
}

void Selector::Replace(const std::vector<PickInfo>& picks, SelectedBy by)
{
    // Has to be read before the old selection is overwritten.
    const bool isOther = !ActiveSelection() || ActiveSelection()->_id != picks.front()._id;
    // Mark works on _selections, so the old ones are unmarked before the change and the new ones
    // marked after it. An object in both ends up marked.
    Mark(false);
    _selections = picks;
    Mark(true);
    _tapHasSelected = by == SelectedBy::Tap;
    Announce(by);
    // Asks for the active selection anew, since listeners have run in between and may have changed
    // it.
    if (isOther && ActiveSelection()) RefreshRallyPoint(ActiveSelection()->RallyPoint, true);
}

void Selector::Announce(SelectedBy by)
{
    _changedBy = by;
    OnSelectionChange.Raise();
}

void Selector::Mark(bool selected) const
{
    const auto actors = ActorManager::Instance();
    if (!actors) return;
    for (const PickInfo& pick : _selections)
        if (const auto actor = actors->TryGetActor(pick._id)) actor->SetIsSelected(selected);
    actors->Shadows().SetSelectFacilityShadowColor(selected ? curFacilityItem() : Ref<FacilityTempItem>());
}

void Selector::ClearSelection()
{
    // Clearing means picking the ground, so there is still an active selection afterwards.
    SetMultiSelections({PickGround(Screen::Size() * 0.5f)});
}

int32_t Selector::GetRealSelectionNum(int32_t& firstIndex) const
{
    // A single pick counts whoever owns it, while in a group only the player's camp does. With
    // camps 2, 1, 1 and the player in 1, the count is 2 and the first index 1.
    const auto isOwn = [this](const PickInfo& pick) {
        return _selections.size() == 1 || pick._campId == PlayerManager::MainPlayer()._campId;
    };
    const auto first = std::ranges::find_if(_selections, isOwn);
    firstIndex = first == _selections.end() ? -1 : static_cast<int32_t>(first - _selections.begin());
    return static_cast<int32_t>(std::ranges::count_if(_selections, isOwn));
}

// --- What becomes of the selected objects

// The registry knows those in view; the map server is asked for the others, less and less often.
void Selector::UpdateStates()
{
    const auto actors = ActorManager::Instance();
    _syncCD -= Clock::FrameTime();
    const bool asks = _syncCD < 0;
    if (asks) {
        // Each request makes the next wait a second longer, up to the limit: from 5 the waits run
        // 5, 5, 6, 7 and so on, and stay at 60.
        _syncCD = static_cast<float>(std::min(STATE_SYNC_CD, MAX_STATE_SYNC_CD));
        STATE_SYNC_CD = std::min(STATE_SYNC_CD, MAX_STATE_SYNC_CD) + 1;
    }
    MapObjectsStateReq::Data request;
    for (PickInfo& pick : _selections) {
        if (!pick.IsObject()) continue;
        const auto actor = actors ? actors->TryGetActor(pick._id) : nullptr;
        // Objects in view need no request, as the registry has their state.
        if (!actor && asks) request.mapobjects.push_back(pick._id);
        // What becomes of a foe in the fog nobody is told.
        if (!actor || !actor->Exposed()) continue;
        pick._logicPos = actor->TransformPosLogic();
        // A city may become a centre of another kind.
        pick._weaponType = actor->WeaponType();
        pick._armyType = actor->ArmyType();
        Take(pick, actor->StateValue());
    }
    if (!request.mapobjects.empty()) SocketWorker::Instance()->SendProtocol<MapObjectsStateReq>(request);
    // Raised once a frame however many states have changed, those from the server's replies
    // included. The flag is cleared first, so a change that a listener causes is told in the next
    // frame.
    if (std::exchange(_stateDirty, false)) OnSelectionStateChange.Raise();
}

void Selector::Take(PickInfo& pick, int32_t state)
{
    if (std::exchange(pick._state, state) != state) _stateDirty = true;
}

void Selector::OnMapObjectsStateRes(const MapObjectsStateRes::Data& reply)
{
    // The selection may have changed since the request, so the reply is searched for what is
    // selected now. An object that it leaves out keeps its state.
    for (PickInfo& pick : _selections)
        if (const int32_t* state = reply.mapobjectStates.Get(pick._id)) Take(pick, *state);
}

void Selector::OnGone(const std::vector<MapObjId>& gone)
{
    Drop([&](const PickInfo& pick) { return pick.IsObject() && std::ranges::count(gone, pick._id) > 0; });
}

template <class Gone>
void Selector::Drop(Gone isGone)
{
    // Runs every frame, so it must stay silent when nothing was dropped.
    if (std::erase_if(_selections, isGone) == 0) return;
    // Calls Replace directly, so that a waiting taker can't keep the selection empty.
    if (_selections.empty())
        Replace({PickGround(Screen::Size() * 0.5f)}, SelectedBy::Server);
    else
        Announce(SelectedBy::Server);
}

void Selector::OnSysGangOfficeRep(const SysGangOfficeRep::Data& reply)
{
    _gangOfficerCitys = reply.cityOfficerMap;
    // The selection is the same, but listeners get to look again with the new officers.
    Announce(SelectedBy::Server);
}

// --- Where new units gather

void Selector::OnBuildingBaseRallyPointRep(const BuildingBaseRallyPointRep::Data& reply)
{
    if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
    const PickInfo* active = ActiveSelection();
    if (!active) return;
    if (active->_id == reply.buildingId) SetRallyPointPosition(reply.dest);
    // The pick was changed in place, so the pointer still holds and yields the new point. If the
    // reply was for another building, the active one's own point is drawn again.
    RefreshRallyPoint(active->RallyPoint, true);
}

void Selector::SetRallyPointPosition(const Vector2D& position)
{
    if (_selections.empty()) return;
    // Only the first pick gets the point, and a copy is kept together with its id.
    _selections.front().RallyPoint = _lastRallyPoint = position;
    _lastSelectedId = _selections.front()._id;
}

void Selector::RefreshRallyPoint(const Vector2D& position, bool valid)
{
    // Also called for selections without a rally point, which must clear away the last base's
    // marks.
    if (RallyPoint::HasOne(ActiveSelection()))
        _rallyPoint.Show(*ActiveSelection(), position, valid);
    else
        _rallyPoint.Hide();
}

void Selector::OnLayerChange(int32_t, int32_t to)
{
    _rallyPoint.SetLayer(to);
}
