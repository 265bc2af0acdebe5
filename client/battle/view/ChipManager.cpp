/*
 * Replaces troops by chips on the far layers and gathers these into piles, and fits models to the
 * zoom. A change of layer either gives the models back or starts an endless routine that drops
 * outdated chips, adds new ones and forms piles, a step per frame. Chips in use are in _chips, the
 * others wait in the pool of their size. Pick reads the pile numbers that the last rounds gave
 * out.
 */
#include "client/battle/view/ChipManager.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/camera/Zoom.h"
#include "client/battle/map/FrameUpdateManager.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/Presenter.h"
#include "client/core/GameSwitches.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/ui/panels/UIManager.h"
#include "engine/assets/Prefab.h"
#include "engine/model/DetailLevels.h"
#include "engine/object/Tween.h"
#include "engine/space/Collider.h"

#include <fmt/format.h>

#include <algorithm>
#include <unordered_set>

Ref<ChipManager> ChipManager::_instance;

static constexpr float PickDistance = 4000;
// Two chips lie on one pile when the square of their distance is less than the sum of their sizes' values.
static constexpr float Radii[] = {1500, 1700, 2100};

void ChipManager::OnCreate()
{
    _instance = this;
    _chipRoot = Object::Make("ChipRoot", &Owner());
}

void ChipManager::Start()
{
    TerrainCamera::Instance()->OnLayerChange.Add(this, &ChipManager::OnLayerChange);
    // The signal tells of changes, so the layer at the start has to be shown from here.
    ShowLayer(TerrainCamera::Instance()->LayerIndex());
}

const ChipManager::LayerParam& ChipManager::CurrentLayer()
{
    static constexpr LayerParam _layerParams[] = {{1.4f, 5.6f}, {3, 12}};
    // The comparison is the index: 0 up to Zoom::Middle, 1 beyond it.
    return _layerParams[ActorManager::LayerIndex() > Zoom::Middle];
}

void ChipManager::ShowLayer(int32_t layer)
{
    // Comes first, so that a change from one far layer to another doesn't leave two rounds working
    // on the same chips.
    StopRoutines();
    if (Zoom::IsNear(layer))
        RestoreModels();
    else
        StartRoutine(RebuildPiles());
}

void ChipManager::RestoreModels()
{
    const auto most = static_cast<size_t>(std::max(GameUtils::Switch("MaxChipPoolNum", 500), 0));
    // The exchange empties _chips before its chips go to the pools. This counts on DestroyNow
    // lowering ChildCount at once: with 503 children and a limit of 500, three chips are destroyed
    // and the rest kept.
    for (const Ref<Chip>& chip : std::exchange(_chips, {}))
        if (_chipRoot->ChildCount() > most)
            chip->Owner().DestroyNow();
        else
            StackChip(chip);
    // Also those that came into view and have no chip yet.
    ActorManager::Instance()->ForeachActor([](Actor& actor) {
        actor.SetPileUp(false);
        return false;
    });
}

// --- Round and round

static bool IsBusy()
{
    return FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level1);
}

Routine ChipManager::RebuildPiles()
{
    for (;;) {
        while (IsBusy() || UIManager::Instance()->Popuping())
            co_await NextFrame();
        ValidateChips();
        co_await NextFrame();
        AddChips();
        co_await NextFrame();
        // A copy that the piles use up, while _chips stays whole for Pick. If the game gets busy,
        // the chips left over keep their old pile and place until a later round.
        std::vector<Ref<Chip>> rest = _chips;
        while (!rest.empty() && !IsBusy()) {
            // Takes out at least the seed, so the loop comes to an end.
            FormPile(rest);
            co_await NextFrame();
        }
    }
}

void ChipManager::ValidateChips()
{
    // The test also puts chips into the pool. That is sound because erase_if asks once for each
    // chip, so none is pooled twice.
    std::erase_if(_chips, [this](const Ref<Chip>& chip) {
        const bool stays = chip->Troop() && chip->Troop()->Exposed();
        if (stays)
            chip->UpdateChipActor(_materials, CurrentLayer()._chipScale);
        else
            StackChip(chip);
        return !stays;
    });
}

void ChipManager::AddChips()
{
    // Keeps a troop from getting a second chip, without a search through _chips for each actor.
    std::unordered_set<const Actor*> chipped;
    for (const Ref<Chip>& chip : _chips)
        if (chip->Troop()) chipped.insert(chip->Troop().Get());
    ActorManager::Instance()->ForeachActor([&](Actor& actor) {
        if (!actor.Exposed() || !actor.IsTroop() || chipped.contains(&actor)) return false;
        const Ref<Chip> chip = CreateChip(Chip::SizeOf(actor.InstLevel()));
        if (!chip) return true;
        chip->StandFor(actor);
        // Needed before this round forms its piles, which go by the place and rank copied here.
        chip->UpdateChipActor(_materials, CurrentLayer()._chipScale);
        actor.SetPileUp(true);
        _chips.push_back(chip);
        return false;
    });
}

Ref<Chip> ChipManager::CreateChip(Chip::Size size)
{
    const auto index = static_cast<size_t>(size);
    // A chip keeps the size it was made with, so it fits any troop that asks this pool. It is
    // still inactive and tied to its old troop until StandFor.
    if (auto& pool = _chipPools[index]; !pool.empty()) {
        const Ref<Chip> chip = pool.back();
        pool.pop_back();
        return chip;
    }
    auto& prefab = _chipPrefabs[index];
    if (!prefab)
        prefab =
            ResourceLoader::LoadFromKernelBundle<Prefab>("Troops_Share", fmt::format("chip_model_{}.prefab", index));
    // The empty pointer stays in _chipPrefabs, so the next call tries to load again.
    if (!prefab) return {};
    const Ref<Chip> chip = prefab->Make(_chipRoot)->Add<Chip>();
    chip->size = size;
    return chip;
}

void ChipManager::StackChip(const Ref<Chip>& chip)
{
    // Also uncovers the chip below, whose IsCovered compares the pile numbers. Taking the chip out
    // of _chips is left to the caller.
    chip->pile = Chip::NoPile;
    chip->Owner().SetActive(false);
    _chipPools[static_cast<size_t>(chip->size)].push_back(chip);
}

void ChipManager::FormPile(std::vector<Ref<Chip>>& rest)
{
    const auto [scale, thickness] = CurrentLayer();
    const Ref<Chip> seed = rest.back();
    const auto isFar = [&, scale = scale](const Ref<Chip>& chip) {
        const Vector3 way = chip->TroopPlace() - seed->TroopPlace();
        const float reach = Radii[static_cast<int>(seed->size)] + Radii[static_cast<int>(chip->size)];
        // The seed is at distance 0 from itself and so is never far: the pile has at least one
        // chip. Two small chips at a scale of 1.4 have a limit of 3000 * 1.4 = 4200: 60 apart
        // (3600) they join, 70 apart (4900) they don't. Distance counts from the seed alone, so
        // two others on the pile may be farther from each other.
        return way.x * way.x + way.z * way.z >= reach * scale;
    };
    const auto first = std::stable_partition(rest.begin(), rest.end(), isFar);
    std::vector<Ref<Chip>> pile(first, rest.end());
    rest.erase(first, rest.end());

    // Stable, as is the partition above: chips of equal order keep the sequence of _chips and
    // don't swap places from round to round.
    std::ranges::stable_sort(pile, {}, [](const Ref<Chip>& chip) { return chip->PileOrder(); });
    Vector3 centre(0);
    for (const Ref<Chip>& chip : pile)
        centre += chip->TroopPlace() / static_cast<float>(pile.size());
    _lastPile++;
    // Heights count from 0, not from the ground under the troops: at a thickness of 5.6 three
    // chips lie at 0, 5.6 and 11.2.
    for (size_t i = 0; i < pile.size(); i++)
        pile[i]->SetPlace(_lastPile, {centre.x, thickness * static_cast<float>(i), centre.z},
                          i + 1 < pile.size() ? pile[i + 1] : Ref<Chip>());
}

// --- Taps

std::vector<PickInfo> ChipManager::Pick(const Ray& ray) const
{
    const RayHit hit = CastRay(ray, "DropShadow", PickDistance);
    const Ref<Chip> tapped = hit ? hit.collider->Owner().GetAbove<Chip>() : Ref<Chip>();
    std::vector<PickInfo> picks;
    // Chips not yet placed share NoPile; without this test a tap on one would pick them all.
    if (!tapped || tapped->pile == Chip::NoPile) return picks;
    for (const Ref<Chip>& chip : _chips)
        if (chip->pile == tapped->pile && chip->Troop()) picks.push_back(PickInfo::Of(*chip->Troop()));
    return picks;
}

// --- Models

Vector3 ChipManager::ModelScale()
{
    return Vector3(ActorManager::LayerIndex() == 0 ? GameUtils::Switch("layer1Scale", 2.0f)
                                                   : GameUtils::Switch("layer2Scale", 3.2f));
}

// A city is known from afar by its icon.
static float IconScaleOf(int32_t armyType)
{
    const bool isLarge = armyType == 301 || (armyType >= 306 && armyType <= 310);
    // Runs from 0.309 for a small one up to Zoom::Middle to 1 for a large one beyond it.
    return (isLarge ? 1 : 0.618f) * (ActorManager::LayerIndex() > Zoom::Middle ? 1 : 0.5f);
}

void ChipManager::ProcessActorLOD(Actor& actor)
{
    const Ref<IPresenter> model = actor.CurrentPresenter();
    if (!model) return;
    Object& top = model->GetGameObject();
    if (actor.IsTroop()) {
        // A model out of sight takes its new scale without the half second of growing.
        Tween::Run(&top, "scale", top.LocalScale(), ModelScale(), actor.IsVisible() ? 0.5f : 0,
                   [&top](Vector3 scale) { top.SetLocalScale(scale); });
    } else if (const Ref<DetailLevels> levels = top.Get<DetailLevels>(); levels && levels->GetCount() > 0) {
        const int32_t coarsest = static_cast<int32_t>(levels->GetCount()) - 1;
        // Layers 0 and 1 both get level 0. With three levels, layer 5 would ask for 4 and gets 2,
        // the last there is.
        levels->Force(std::clamp(ActorManager::LayerIndex() - 1, 0, coarsest));
    }
    if (const auto building = model.As<Presenter>(); building && actor.IsCenterBuilding())
        building->SetIconScale(IconScaleOf(actor.ArmyType()));
}
