/*
 * Chooses a building's model from its state, offers the matching command above it, and plays an
 * effect once when work ends or the building falls. CheckBuildingState drives it all: it compares
 * the actor with the state and weapon type remembered from its last full run, then remembers the
 * present ones. Commands and effects are handled only when near.
 */
#include "client/battle/objects/behaviours/BhStateChangeEffect.h"

#include "client/battle/camera/Zoom.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/view/PanelCityHeadState.h"
#include "client/battle/view/Presenter.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/ui/panels/UIManager.h"

using State = MapObjState;

// These get a construction model. Destroying is among them but not in Working, and for Pacifying
// it is the other way round.
static constexpr int32_t Building = 1 << State::Buiding | 1 << State::Leveluping | 1 << State::Destroying |
                                    1 << State::RebuildingToCity | 1 << State::RebuildingToDistrict;
// While one of these lasts, nothing counts as completed.
static constexpr int32_t Working = 1 << State::Buiding | 1 << State::Leveluping | 1 << State::RebuildingToCity |
                                   1 << State::RebuildingToDistrict | 1 << State::Pacifying;

BhStateChangeEffect::BhStateChangeEffect(Actor& actor)
    : IActorBehaviour(actor), _lastActorState(actor.StateValue()), _lastWeaponType(actor.WeaponType())
{
}

StateModelType BhStateChangeEffect::GetStateModel() const
{
    using enum StateModelType;
    // The order decides when several states are set: construction goes before pacifying, and
    // pacifying before ruin. Facilities skip the first of these.
    if ((_actor.StateValue() & Building) && !_actor.IsFacilitiyBuilding())
        return _actor.IsCenterBuilding() ? ConstructionBig : Construction;
    if (_actor.HasState(State::Pacifying)) return _actor.IsSubBuilding() ? Construction : Pacify;
    if (_actor.HasState(State::RUIN))
        return _actor.IsSubBuilding() ? SubBuildRuin : _actor.IsMiracle() ? RuinMiracle : Ruin;
    return Normal;
}

void BhStateChangeEffect::CheckBuildingState()
{
    const auto presenter = _actor.CurrentPresenter().As<Presenter>();
    // Returns before the state is remembered, so a change that happens out of sight can still show
    // its effect once the actor is visible and near.
    if (!presenter || !_actor.IsVisible()) return CloseCityHeadState();
    const bool isNear = Zoom::IsNear();
    const StateModelType state = GetStateModel();
    presenter->SetModel(isNear ? state : StateModelType::Normal);
    if (isNear) {
        UpdateCityHeadState(state);
        ShowChange();
    }
    if (_actor.IsFacilitiyBuilding() && HasCompleted()) presenter->DrawSelected(false);
    // Has to stay last, since ShowChange and HasCompleted compare with the old values. It also
    // runs when zoomed out, so changes from then aren't played later.
    _lastActorState = _actor.StateValue();
    _lastWeaponType = _actor.WeaponType();
}

void BhStateChangeEffect::ShowChange() const
{
    const bool isCentre = _actor.IsCenterBuilding();
    const Vector3 place = _actor.TransformPos();
    // Only the step into ruin explodes, not each further piece of news about a ruin.
    if (_actor.HasState(State::RUIN) && !Actor::MatchState(_lastActorState, State::RUIN))
        PlaceEffect("Effect", isCentre ? "BUD_boom_b" : "BUD_boom_m", place + Vector3(0, 15, 0));
    if (HasCompleted()) PlaceEffect("Effect", isCentre ? "ChengShi_shengji_da" : "ChengShi_shengji", place);
}

// What the player can do with it; none for nothing.
static int32_t GetCommand(DiplomacyType relation, StateModelType state)
{
    using enum StateModelType;
    if (relation == DiplomacyType::Owner) {
        if (state == Ruin) return CommandId::Pacify;
        if (state == SubBuildRuin) return CommandId::Rebuild;
    }
    // Neutral ones count as foes here, so their ruins can be captured too, even while they are
    // being pacified.
    const bool isFoe = relation == DiplomacyType::Enemy || relation == DiplomacyType::Neutral;
    if (isFoe && (state == Ruin || state == Pacify)) return CommandId::Capture;
    return CommandId::None;
}

void BhStateChangeEffect::UpdateCityHeadState(StateModelType state)
{
    const int32_t command = _actor.IsBuilding() ? GetCommand(_actor.GetDiplomacy(), state) : CommandId::None;
    if (command == CommandId::None) return CloseCityHeadState();
    // The panel is made once and kept; later calls only renew its command.
    if (!_panelCityHeadState) {
        _panelCityHeadState =
            UIManager::Instance()->AddSceneUI<PanelCityHeadState>(&_actor.Owner(), ui::Host::Space::World);
        if (!_panelCityHeadState) return;
        _panelCityHeadState->Owner().Add<SceneUIScaleAndRotation>()->SetData(2, {{0, 15, 0}, {0, 38, 0}}, 1);
    }
    _panelCityHeadState->SetData(_actor.Id(), command);
}

void BhStateChangeEffect::CloseCityHeadState()
{
    if (_panelCityHeadState) _panelCityHeadState->Owner().Destroy();
}

bool BhStateChangeEffect::HasCompleted() const
{
    if (_actor.StateValue() & Working) return false;
    const auto was = [this](int32_t state) { return Actor::MatchState(_lastActorState, state); };
    const bool isRebuilt = _actor.WeaponType() != _lastWeaponType;
    // Levelling up before and no work now means completed. Pacifying doesn't count if a ruin is
    // left, nor rebuilding if the weapon type stayed the same.
    return was(State::Buiding) || was(State::Leveluping) || (was(State::Pacifying) && !_actor.HasState(State::RUIN)) ||
           ((was(State::RebuildingToCity) || was(State::RebuildingToDistrict)) && isRebuilt);
}
