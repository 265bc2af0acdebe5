/*
 * Small helpers without state of their own, apart from the random source: they load effects by
 * name and place or attach them, and answer how a unit is to be shown.
 */
#include "client/battle/view/PresenterTools.h"

#include "client/battle/objects/ActorManager.h"
#include "client/core/GameSwitches.h"
#include "client/core/ResourceLoader.h"
#include "config/tables/weapon.h"
#include "engine/assets/Prefab.h"

#include <random>

float PresenterTools::Random()
{
    // Starts from the default seed, so each run gives the same sequence, shared by all callers.
    static std::minstd_rand source;
    return std::uniform_real_distribution<float>()(source);
}

void PresenterTools::PlaceEffect(const std::shared_ptr<Prefab>& effect, Vector3 place)
{
    if (effect) effect->Make()->SetPosition(place);
}

static std::shared_ptr<Prefab> Load(const std::string& bundle, const std::string& name)
{
    return ResourceLoader::LoadFromKernelBundle<Prefab>(bundle, name + ".prefab");
}

void PresenterTools::PlaceEffect(const std::string& bundle, const std::string& name, Vector3 place)
{
    PlaceEffect(Load(bundle, name), place);
}

Ref<Object> PresenterTools::AddEffect(const std::string& bundle, const std::string& name, Object& parent)
{
    const auto effect = Load(bundle, name);
    // Empty when the asset is missing, so callers must check before they use it.
    return effect ? effect->Make(&parent) : Ref<Object>();
}

bool PresenterTools::IsHidden(const Actor& actor)
{
    // All of it must hold: being selected, attacking, or an invisibilityTime of 1 or more is
    // enough to show the unit openly.
    return actor.IsTroop() && actor.WeaponInfo().invisibility == 1 && actor.IsShareView() && !actor.IsSelected() &&
           !actor.HasState(MapObjState::ATTACK) && actor.Attr().invisibilityTime < 1;
}

Vector3 PresenterTools::ModelScale()
{
    // The numbers here are what counts when the switch isn't set.
    return Vector3(ActorManager::LayerIndex() == 0 ? GameUtils::Switch("layer1Scale", 2.0f)
                                                   : GameUtils::Switch("layer2Scale", 3.2f));
}
