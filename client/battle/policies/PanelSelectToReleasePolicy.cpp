/*
 * Takes a policy from the choice of its target to its release. Begin sends a policy without a
 * target straight to the server's check; for the others it takes over the taps on the map, which
 * pick a centre or place a circle until the player commits or cancels. The choice lives in one
 * Release, which SendCheck moves out, so a new one can begin while the answer is awaited. Only
 * when the check answers 0 is the policy applied and OnReleased raised. Whoever holds the Release
 * has to destroy its circle.
 */
#include "client/battle/policies/PanelSelectToReleasePolicy.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/policies/PanelPolicyAnim.h"
#include "client/battle/select/MapTap.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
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
#include <utility>

PANEL(PanelSelectToReleasePolicy,
      nodes(IconLoader, NameText, PointsText, RangeText, ExpiresTimeText, CDTimeText, DescText, PromptText),
      clicks(OnCommitClick, OnCancelClick));

static constexpr float CIRCLE_SCALE = 130; // radius of the circle's model
static constexpr float Height = 3;         // of the circle over the ground
static constexpr int32_t MaxEffects = 20;

enum class Range { Unknown, Self, Area, Circle };

// A "single" policy is split by its target: for a MapObject the player has to pick, as with
// "area"; for anything else there is nothing to pick.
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
    // The first number names the weapon: "12,3" looks up weapon 12. One that the table lacks also
    // gives 0, and PlaceCircle then doesn't test the ground.
    const std::vector<int32_t> numbers = config::ReadInts(policy.addArmyParam(), ',');
    if (policy.addArmyFlag != 1 || numbers.empty()) return 0;
    const auto* weapon = Config<TCombatWeaponInfo>().Get(numbers.front());
    return weapon ? weapon->armyType : 0;
}

static bool IsCentre(const PickInfo& pick)
{
    return ActorKind::IsCenterBuildingTp(pick._armyType);
}

bool PanelSelectToReleasePolicy::Begin(const Policy& policy)
{
    // Has to come before the new Release is set, since it clears the old one along with its circle
    // and its hold on the taps.
    Forget();
    _release = {&policy};
    if (RangeOf(policy) == Range::Unknown) {
        engine::Log::Error("Policy {} has the unknown range {}", policy.id, policy.rangeType());
        return false;
    }
    if (RangeOf(policy) == Range::Self) {
        // The caller gets false because no target view is needed, not because the release failed.
        SendCheck();
        return false;
    }
    Selector::Instance()->ClearSelection();
    const auto take = [this](const std::vector<PickInfo>& picks) {
        if (RangeOf(*_release.policy) == Range::Circle) return PlaceCircle(picks);
        // The tap counts as taken even when it hit no centre.
        PickCentre(picks);
        return true;
    };
    // When something else takes over the taps, the choice is cancelled, which also brings the list
    // back through OnEnd.
    _taker = TapTaker({.take = take, .prefers = IsCentre, .replaced = [this] { Cancel(); }});
    SetData();
    return true;
}

void PanelSelectToReleasePolicy::UpdateView()
{
    // Between two choices there is no policy, as Forget and SendCheck leave the Release empty.
    if (!_release.policy) return;
    const Policy& policy = *_release.policy;
    PromptText->SetText(Localization::Get(RangeOf(policy) == Range::Area ? "POLICY_RELEASE_TITLE_AREA"
                                                                         : "POLICY_RELEASE_TITLE_CIRCLE"));
    ShowIcon(IconLoader, policy.icon());
    NameText->SetText(policy.name());
    DescText->SetText(policy.describe());
    RangeText->SetText(policy.range());
    PointsText->SetText(std::to_string(policy.battleCostPoint));
    CDTimeText->SetText(Utility::SecondsToTimeLeftString(policy.coolingTime));
    // Without a readable buff number, or with one that the table lacks, the duration shown is 0.
    const auto buffId = config::ReadInt(policy.buff());
    const Buff* buff = buffId ? Config<TBuff>().buffMap.Get(*buffId) : nullptr;
    ExpiresTimeText->SetText(Utility::SecondsToTimeLeftString(buff ? buff->lifetime : 0));
}

// --- The target

void PanelSelectToReleasePolicy::PickCentre(const std::vector<PickInfo>& picks)
{
    // The picks must not be empty. A tap on something else, or on a centre whose actor is gone,
    // leaves an earlier choice as it was.
    if (!IsCentre(picks.front())) return;
    const Ref<Actor> centre = ActorManager::Instance()->TryGetActor(picks.front()._id);
    if (!centre) return;
    // Keeps the id and not the actor, which is looked up again when the effect is shown.
    _release.centre = centre->Id();
    PromptText->SetText(ui::Format(Localization::Get("POLICY_RELEASE_SELECTED_AREA"), {centre->InstName()}));
}

bool PanelSelectToReleasePolicy::PlaceCircle(const std::vector<PickInfo>& picks)
{
    const MapTap tap(picks);
    // Outside the terrain the tap isn't taken, and a circle already placed stays where it is.
    if (!TerrainDatabase::IsInside(tap.Point2D())) return false;
    const int32_t army = DroppedArmy(*_release.policy);
    // A unit can't be dropped where its army type can't pass. The player is told, the tap still
    // counts as taken, and the circle doesn't move.
    if (army > 0 && !GameUtils::CanPass(tap.Point2D(), army)) {
        Tell("POLICY_ERROR_POSITION_CANT_DROP");
        return true;
    }
    // Made on the first valid tap; later taps only move it.
    if (!_release.circle) {
        const auto model = ResourceLoader::LoadFromKernelBundle<Prefab>("Effect", "Circle.prefab");
        // Without the model a bare object stands in, because the circle's position is also the
        // record of the chosen place.
        _release.circle = model ? model->Make() : Object::Make("Circle");
        // The model has a radius of 130, so a circleRadius of 260 doubles its scale.
        if (const auto ring = _release.circle->Find("Circle"))
            ring->SetLocalScale(ring->LocalScale() *
                                (static_cast<float>(_release.policy->circleRadius) / CIRCLE_SCALE));
    }
    _release.circle->SetPosition(tap.Point() + Vector3(0, Height, 0));
    return true;
}

void PanelSelectToReleasePolicy::Cancel()
{
    Forget();
    OnEnd.Raise();
}

void PanelSelectToReleasePolicy::Forget()
{
    _taker = {};
    if (_release.circle) _release.circle->Destroy();
    _release = {};
}

Vector2D PanelSelectToReleasePolicy::Release::Place() const
{
    // Policies without a circle send the default position.
    if (!circle) return {};
    // The ground plane is x and z, so the circle's lift over the ground doesn't reach the server.
    const Vector3 place = circle->Position();
    return {place.x, place.z};
}

// --- The release

void PanelSelectToReleasePolicy::OnCommitClick(ui::Event&)
{
    _taker = {};
    // Raised before the target is checked, so the list returns even when none was set and the
    // player has to choose the policy again. Listeners must not call Begin or Cancel here: both
    // clear the Release that is still needed below.
    OnEnd.Raise();
    BattleScreen::Current()->SetState(BattleScreen::State::Plain);
    const bool isArea = RangeOf(*_release.policy) == Range::Area;
    if (isArea ? _release.centre == MapObjId() : !_release.circle)
        return Tell(isArea ? "POLICY_RELEASE_NO_CENTER_SELECT" : "POLICY_ERROR_POSITION_NOT_SET");
    SendCheck();
}

void PanelSelectToReleasePolicy::SendCheck()
{
    // The functions below hold this copy, so a choice begun before the answer comes can't mix with
    // it. Dropping the copy doesn't destroy the circle, which is why each of them sees to that.
    const Release asked = std::exchange(_release, {});
    Ask<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>(
        this, {.id = asked.policy->id, .position = asked.Place(), .mapObjId = asked.centre},
        [this, asked](const auto& reply) { OnCheckPolicyUsabilityRep(asked, reply); },
        [circle = asked.circle] {
            if (circle) circle->Destroy();
        });
}

void PanelSelectToReleasePolicy::OnCheckPolicyUsabilityRep(const Release& asked,
                                                           const CheckPolicyUsabilityRep::Data& reply)
{
    // 0 means usable; other values are error codes to show. The release goes out with the same id,
    // place and centre that were checked.
    if (reply.usability == 0) {
        UIManager::Instance()->AddSceneUI<PanelPolicyAnim>()->SetData(*asked.policy);
        ShowEffect(asked);
        SocketWorker::Instance()->SendProtocol<ApplyPolicyReq>(
            {.id = asked.policy->id, .position = asked.Place(), .mapObjId = asked.centre});
        OnReleased.Raise(asked.policy->id);
    } else {
        ErrCodeManager::ShowServerError(reply.usability);
    }
    // Comes last, because ShowEffect and Place() still read the circle's position.
    if (asked.circle) asked.circle->Destroy();
}

// --- What is seen of it

static bool IsHit(const Policy& policy, int32_t armyType)
{
    const auto names = [](const std::string& list, int32_t number) {
        return std::ranges::count(config::ReadInts(list, ','), number) > 0;
    };
    // A group of "0" means that army types are listed one by one: with "1,4" type 4 is hit and
    // type 2 isn't. Otherwise the list names groups, and a type that the table lacks is never hit.
    if (policy.group() == "0") return names(policy.armyType(), armyType);
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(armyType);
    return type && names(policy.group(), type->group);
}

void PanelSelectToReleasePolicy::ShowEffect(const Release& release)
{
    const Policy& policy = *release.policy;
    const std::string name = policy.effect();
    const auto model =
        name.empty() ? nullptr : ResourceLoader::LoadFromKernelBundle<Prefab>("zhengce", name + ".prefab");
    if (!model) return;
    // Without a circle, the effect at the centre is the only one.
    if (const Ref<Actor> centre = ActorManager::Instance()->TryGetActor(release.centre))
        model->Make()->SetPosition(centre->TransformPos());
    if (!release.circle) return;
    const Vector3 middle = release.circle->Position();
    // With flag 0 a single effect plays in the middle; otherwise each actor that is hit gets its
    // own.
    if (policy.effectFlag == 0) return model->Make()->SetPosition(middle);
    int32_t count = 0;
    ActorManager::Instance()->ForeachActor([&](const Actor& actor) {
        const float away = glm::distance(actor.TransformPosLogic(), middle);
        // An actor exactly at the radius is no longer hit.
        if (away >= static_cast<float>(policy.circleRadius) || !IsHit(policy, actor.ArmyType())) return false;
        model->Make()->SetPosition(actor.TransformPos());
        // Turns true with the 20th effect, which ends the walk, so a crowded circle doesn't spawn
        // more.
        return ++count == MaxEffects;
    });
}
