#include "client/battle/policies/PanelSelectToReleasePolicy.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/commands/MapTap.h"
#include "client/battle/hud/PanelCharacterHead.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/policies/PanelPolicyAnim.h"
#include "client/battle/select/CommandManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/Utility.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "config/tables/Lists.h"
#include "config/tables/army.h"
#include "config/tables/policy.h"
#include "config/tables/skill.h"
#include "config/tables/weapon.h"
#include "engine/Log.h"
#include "engine/assets/Prefab.h"
#include "toolkit/design/Format.h"

#include <algorithm>

PANEL(PanelSelectToReleasePolicy,
      nodes(IconLoader, NameText, PointsText, RangeText, ExpiresTimeText, CDTimeText, DescText, PromptText),
      clicks(OnCommitClick, OnCancelClick));

static constexpr float CIRCLE_SCALE = 130; // radius of the circle's model
static constexpr float Height = 3;         // of the circle over the ground
static constexpr int32_t MaxEffects = 20;

enum class Range { Unknown, Self, Area, Circle };

static Range RangeOf(const Policy& policy)
{
    if (policy.rangeType() == "circle") return Range::Circle;
    if (policy.rangeType() == "area") return Range::Area;
    if (policy.rangeType() != "single") return Range::Unknown;
    return policy.target() == "MapObject" ? Range::Area : Range::Self;
}

// The army type of the unit that the policy drops; 0 when it drops none.
static int32_t DroppedArmy(const Policy& policy)
{
    const std::vector<int32_t> numbers = config::ReadInts(policy.addArmyParam(), ',');
    if (policy.addArmyFlag != 1 || numbers.empty()) return 0;
    const auto* weapon = Config<TCombatWeaponInfo>().Get(numbers.front());
    return weapon ? weapon->armyType : 0;
}

bool PanelSelectToReleasePolicy::Begin(const Policy& policy)
{
    Forget();
    _policy = &policy;
    _armyType = DroppedArmy(policy);
    if (RangeOf(policy) == Range::Unknown) {
        engine::Log::Error("Policy {} has the unknown range {}", policy.id, policy.rangeType());
        return false;
    }
    if (RangeOf(policy) == Range::Self) {
        SendCheck();
        return false;
    }
    // The next tap is the policy's, not that of an order that waits.
    CommandManager::Instance()->StopCurrentCommand();
    Selector::Instance()->ClearSelection();
    Selector::Instance()->OnSelecting.Add(this, &PanelSelectToReleasePolicy::OnSelecting);
    SetData();
    return true;
}

void PanelSelectToReleasePolicy::UpdateView()
{
    PromptText->SetText(Localization::Get(RangeOf(*_policy) == Range::Area ? "POLICY_RELEASE_TITLE_AREA"
                                                                           : "POLICY_RELEASE_TITLE_CIRCLE"));
    ShowIcon(IconLoader, _policy->icon());
    NameText->SetText(_policy->name());
    DescText->SetText(_policy->describe());
    RangeText->SetText(_policy->range());
    PointsText->SetText(std::to_string(_policy->battleCostPoint));
    CDTimeText->SetText(Utility::SecondsToTimeLeftString(_policy->coolingTime));
    const auto buffId = config::ReadInt(_policy->buff());
    const Buff* buff = buffId ? Config<TBuff>().buffMap.Get(*buffId) : nullptr;
    ExpiresTimeText->SetText(Utility::SecondsToTimeLeftString(buff ? buff->lifetime : 0));
}

// --- The target

void PanelSelectToReleasePolicy::OnSelecting(const std::vector<PickInfo>& picks, SelectedBy by,
                                             Selector::EventBroadcast& event)
{
    if (RangeOf(*_policy) == Range::Area)
        PickCentre(picks);
    else if (by != SelectedBy::Tap || !PlaceCircle(picks))
        return;
    event.SkipEvent();
}

void PanelSelectToReleasePolicy::PickCentre(const std::vector<PickInfo>& picks)
{
    if (picks.empty() || !ActorKind::IsCenterBuildingTp(picks.front()._armyType)) return;
    const Ref<Actor> centre = ActorManager::Instance()->TryGetActor(picks.front()._id);
    if (!centre) return;
    _actorId = centre->Id();
    PromptText->SetText(ui::Format(Localization::Get("POLICY_RELEASE_SELECTED_AREA"), {centre->InstName()}));
}

bool PanelSelectToReleasePolicy::PlaceCircle(const std::vector<PickInfo>& picks)
{
    const MapTap tap(picks);
    if (!TerrainDatabase::IsInside(tap.Point2D())) return false;
    if (_armyType > 0 && !GameUtils::CanPass(tap.Point2D(), _armyType)) {
        UIManager::Instance()->ShowErrorMessage(Localization::Get("POLICY_ERROR_POSITION_CANT_DROP"));
        return true;
    }
    if (!_circleObj) {
        const auto model = ResourceLoader::LoadFromKernelBundle<Prefab>("Effect", "Circle.prefab");
        _circleObj = model ? model->Make() : Object::Make("Circle");
        if (const auto ring = _circleObj->Find("Circle"))
            ring->SetLocalScale(ring->LocalScale() * (static_cast<float>(_policy->circleRadius) / CIRCLE_SCALE));
    }
    _circleObj->SetPosition(tap.Point() + Vector3(0, Height, 0));
    return true;
}

void PanelSelectToReleasePolicy::Cancel()
{
    Forget();
    OnEnd.Raise();
}

void PanelSelectToReleasePolicy::Forget()
{
    if (const auto selector = Selector::Instance())
        selector->OnSelecting.Remove(this, &PanelSelectToReleasePolicy::OnSelecting);
    if (_circleObj) _circleObj->Destroy();
    _actorId = {};
}

Vector2D PanelSelectToReleasePolicy::CirclePosition() const
{
    if (!_circleObj) return {};
    const Vector3 place = _circleObj->Position();
    return {place.x, place.z};
}

// --- The release

void PanelSelectToReleasePolicy::OnCommitClick(ui::Event&)
{
    Selector::Instance()->OnSelecting.Remove(this, &PanelSelectToReleasePolicy::OnSelecting);
    OnEnd.Raise();
    PanelCharacterHead::Instance()->SetState(PanelCharacterHead::State::Plain);
    CommandManager::Instance()->StopCurrentCommand();
    const bool isArea = RangeOf(*_policy) == Range::Area;
    if (isArea ? _actorId == MapObjId() : !_circleObj)
        return UIManager::Instance()->ShowErrorMessage(
            Localization::Get(isArea ? "POLICY_RELEASE_NO_CENTER_SELECT" : "POLICY_ERROR_POSITION_NOT_SET"));
    SendCheck();
}

void PanelSelectToReleasePolicy::SendCheck()
{
    Ask<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>(
        this, {.id = _policy->id, .position = CirclePosition(), .mapObjId = _actorId},
        &PanelSelectToReleasePolicy::OnCheckPolicyUsabilityRep, [this] { Forget(); });
}

void PanelSelectToReleasePolicy::OnCheckPolicyUsabilityRep(const CheckPolicyUsabilityRep::Data& reply)
{
    if (reply.usability != 0) {
        ErrCodeManager::ShowServerError(reply.usability);
        return Forget();
    }
    UIManager::Instance()->AddPopupPanel<PanelPolicyAnim>()->SetData(*_policy);
    ShowEffect();
    SocketWorker::Instance()->SendProtocol<ApplyPolicyReq>(
        {.id = _policy->id, .position = CirclePosition(), .mapObjId = _actorId});
    Forget();
    OnReleased.Raise(_policy->id);
}

// --- What is seen of it

static bool IsHit(const Policy& policy, int32_t armyType)
{
    const auto names = [](const std::string& list, int32_t number) {
        return std::ranges::count(config::ReadInts(list, ','), number) > 0;
    };
    if (policy.group() == "0") return names(policy.armyType(), armyType);
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(armyType);
    return type && names(policy.group(), type->group);
}

void PanelSelectToReleasePolicy::ShowEffect() const
{
    const std::string name = _policy->effect();
    const auto model =
        name.empty() ? nullptr : ResourceLoader::LoadFromKernelBundle<Prefab>("zhengce", name + ".prefab");
    if (!model) return;
    if (const Ref<Actor> centre = ActorManager::Instance()->TryGetActor(_actorId))
        model->Make()->SetPosition(centre->TransformPos());
    if (!_circleObj) return;
    if (_policy->effectFlag == 0) return model->Make()->SetPosition(_circleObj->Position());
    const Vector3 middle = _circleObj->Position();
    int32_t count = 0;
    ActorManager::Instance()->ForeachActor([&](const Actor& actor) {
        const float away = glm::distance(actor.TransformPosLogic(), middle);
        if (away >= static_cast<float>(_policy->circleRadius) || !IsHit(*_policy, actor.ArmyType())) return false;
        model->Make()->SetPosition(actor.TransformPos());
        return ++count == MaxEffects;
    });
}
