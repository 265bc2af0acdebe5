/*
 * Hands out models for map objects and takes them back for reuse, with one pool for each model
 * name. AllocateModel works out the name from the actor, takes a parked model or makes one, and
 * notes its pool under the model's address, so that RecycleModel needs only the presenter. Update
 * thins out pools that have rested for a while. State models are parked apart, under a name that
 * the caller gives.
 */
#include "client/battle/objects/ModelPools.h"

#include "client/battle/map/FacilitySize.h"
#include "client/battle/map/SpecialCities.h"
#include "client/battle/objects/Actor.h"
#include "client/core/CommonConfig.h"
#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/Centres.h"
#include "config/tables/building.h"
#include "config/tables/skin.h"
#include "config/tables/weapon.h"
#include "engine/Clock.h"
#include "engine/assets/Prefab.h"
#include "engine/model/DetailLevels.h"

#include <fmt/format.h>

#include <charconv>
#include <cstdlib>

void ModelPools::Create(Object& scene)
{
    PoolRoot = Object::Make("PoolRoot", &scene, false);
}

void ModelPools::Clear()
{
    for (auto& [name, pool] : _modelPools2)
        for (const auto& model : pool.parked)
            if (model) model->GetGameObject().Destroy();
    _modelPools2.clear();
    // These entries point into the pools and have to go with them. A model still in use is unknown
    // from then on, so RecycleModel destroys it.
    _usingModel2ModelPool2.clear();
}

// Some buildings have a model for each direction in which they can face.
static const char* FacingOf(const Actor& actor)
{
    if (actor.WeaponType() != 2020 && actor.WeaponType() != 2009) return "";
    const Vector3 forward = actor.TransformForward();
    // The z axis is tested first: a forward of (0.7, 0, 0.7) gives _u, not _r. What fits none of
    // the other three also ends as _r.
    if (std::abs(forward.z) > 0.5f) return forward.z < 0 ? "_d" : "_u";
    return forward.x < -0.5f ? "_l" : "_r";
}

static int32_t ModelLevelOf(const Actor& actor)
{
    const auto& battle = Session::EnterBattleData;
    // Before there is battle data the row is sought for battlefield 0. No row means level 1.
    const auto* row = Config<TBuildingCost>().Get(
        {.battlefieldId = battle ? battle->battleId : 0, .buildingId = actor.WeaponType(), .level = actor.InstLevel()});
    return row ? row->modellevel : 1;
}

// Two units look different where another store sells them.
static const char* StoreLookOf(const Actor& actor)
{
    if (actor.SkinID() != 0 || (actor.WeaponType() != 5419 && actor.WeaponType() != 5403)) return "";
    const std::string& store = CommonConfig::Instance().StoreChannel();
    return store == "pellmart" ? "_1" : store == "quillforge" ? "_2" : "";
}

// Some cities look like no other.
static std::string PrefixOf(const Actor& actor)
{
    const bool isCity = actor.WeaponType() == Centre::GangCity || actor.WeaponType() == Centre::City;
    const std::string special =
        isCity && GameUtils::IsSpecialBattle() ? GameUtils::GetCityModelName(actor.ServerPosLogic()) : "";
    return special.empty() ? actor.WeaponInfo().artPrefix() : special;
}

std::string ModelPools::GetModelName(const Actor& actor)
{
    const std::string prefix = PrefixOf(actor);
    // A building with prefix tower, level 2 and no facing is called tower_model_2. Other objects
    // take the name from their skin's row, or prefix and _model if they have no skin or the skin
    // has no row.
    if (actor.IsBuilding()) return fmt::format("{}_model_{}{}", prefix, ModelLevelOf(actor), FacingOf(actor));
    const auto* skin = Config<TTechSkinInfo>().Get({.techId = actor.WeaponType(), .techSkinId = actor.SkinID()});
    if (actor.SkinID() > 0 && skin) return skin->modelName();
    return prefix + "_model" + StoreLookOf(actor);
}

Ref<IPresenter> ModelPools::AllocateModel(const Actor& actor)
{
    const std::string name = GetModelName(actor);
    auto place = _modelPools2.find(name);
    if (place == _modelPools2.end()) {
        auto prefab = ResourceLoader::GetSharedBattleAsset<Prefab>(name + ".prefab");
        // The plain model is stored under the wanted name, so later requests for that name get it
        // without another try at loading.
        if (!prefab) prefab = BuiltIn::Get<Prefab>("plain_model");
        if (!prefab) return {};
        place = _modelPools2.emplace(name, ModelPool2{.prefab = std::move(prefab)}).first;
    }
    ModelPool2& pool = place->second;
    // Each taking and returning starts the wait anew, so a pool in steady use isn't thinned.
    pool.SetReleaseCD();
    Ref<IPresenter> model;
    if (!pool.parked.empty()) {
        // A parked model is still under PoolRoot, as a new one is; the caller has to give it its
        // place.
        model = pool.parked.back();
        pool.parked.pop_back();
    } else {
        const Ref<Object> made = pool.prefab->Make(PoolRoot);
        model = made->Get<IPresenter>();
        if (!model) {
            // A prefab without a presenter can't be handed out, and its object would otherwise
            // stay under PoolRoot.
            made->Destroy();
            return {};
        }
        // Done once, when the model is made; a parked one keeps its size and icon.
        if (actor.IsFacilitiyBuilding()) FitFacility(actor, *made);
    }
    _usingModel2ModelPool2[model.Address()] = &pool;
    return model;
}

void ModelPools::RecycleModel(Ref<IPresenter> presenter)
{
    const auto place = _usingModel2ModelPool2.find(presenter.Address());
    // Not handed out by a pool that still exists, so there is nowhere to park it.
    if (place == _usingModel2ModelPool2.end()) return presenter->GetGameObject().Destroy();
    ModelPool2& pool = *place->second;
    // The entry lasts only while the model is in use; AllocateModel writes a new one.
    _usingModel2ModelPool2.erase(place);
    presenter->GetGameObject().SetParent(PoolRoot);
    pool.parked.push_back(presenter);
    pool.SetReleaseCD();
}

void ModelPools::FitSquares(int32_t facility, Object& model)
{
    // A side of 4 gives a scale of 1. A facility without a known size keeps the scale of its
    // prefab.
    if (const auto size = FacilitySize::Of(facility))
        model.SetLocalScale(Vector3(size.width, size.depth, size.width) * 0.25f);
}

// Those who see it from afar see an icon.
void ModelPools::FitFacility(const Actor& actor, Object& model)
{
    FitSquares(actor.WeaponType(), model);
    const Ref<DetailLevels> levels = model.Get<DetailLevels>();
    // The icon goes into level 1, so there must be at least two levels.
    if (!levels || levels->GetCount() < 2) return;
    Ref<Object> icon = model.Find("icon");
    // An icon that the prefab brings along is used as it is. Otherwise one is loaded by the
    // facility's class, or class 1 if it has none, and becomes a child of the model, so it is
    // parked with it.
    if (!icon) {
        const auto* classified = Config<TFacilitiesClassifiedLabels>().ClassOf(actor.WeaponType());
        const std::string name = fmt::format("facilityIcons{}.prefab", classified ? classified->id : 1);
        if (const auto made = ResourceLoader::LoadFromKernelBundle<Prefab>("facilityicon", name))
            icon = made->Make(&model);
    }
    if (icon) levels->SetRenderers(1, icon->GetAllBelow<Renderer>(true));
}

Ref<Object> ModelPools::AllocateStateModel(const std::string& name, const std::string& bundle, const std::string& asset)
{
    // Only the name selects the pool: a parked model is returned whatever bundle and asset say, so
    // one name must always go with the same asset.
    auto& parked = _stateModelPools[name];
    if (!parked.empty()) {
        const Ref<Object> model = parked.back();
        parked.pop_back();
        return model;
    }
    const auto prefab = ResourceLoader::LoadFromKernelBundle<Prefab>(bundle, asset);
    return prefab ? prefab->Make(PoolRoot) : Ref<Object>();
}

void ModelPools::RecycleStateModel(const std::string& name, Ref<Object> model)
{
    model->SetParent(PoolRoot);
    _stateModelPools[name].push_back(model);
}

void ModelPools::Update()
{
    for (auto& [name, pool] : _modelPools2)
        pool.TryRelease();
}

// With the default of 10 the pool rests for 10 to 15 from now, and the random part spreads the
// work.
void ModelPools::ModelPool2::SetReleaseCD()
{
    // Not all pools in one frame.
    releaseTime = Clock::RealNow() + GameUtils::Switch("actorPool2ReleaseCD", 10) + 5.0 * std::rand() / RAND_MAX;
}

void ModelPools::ModelPool2::TryRelease()
{
    if (Clock::RealNow() < releaseTime) return;
    releaseTime = Clock::RealNow() + 5;
    const size_t kept = size_t(GameUtils::Switch("actorPool2PreferSize", 50));
    // At most five go at a time, and the next five have to wait. With 58 parked and the default of
    // 50, the first round leaves 53 and the second 50. Models in use don't count.
    for (int i = 0; i < 5 && parked.size() > kept; i++) {
        parked.back()->GetGameObject().Destroy();
        parked.pop_back();
    }
}
