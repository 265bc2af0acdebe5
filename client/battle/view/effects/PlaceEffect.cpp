/*
 * Makes effect objects from prefabs, given directly or loaded by name from a kernel bundle. Both
 * ways of placing end in the first function, which skips a missing prefab.
 */
#include "client/battle/view/effects/PlaceEffect.h"

#include "client/core/loading/ResourceLoader.h"
#include "engine/assets/Prefab.h"

void PlaceEffect(const std::shared_ptr<Prefab>& effect, Vector3 place)
{
    if (effect) effect->Make()->SetPosition(place);
}

static std::shared_ptr<Prefab> Load(const std::string& bundle, const std::string& name)
{
    return ResourceLoader::LoadFromKernelBundle<Prefab>(bundle, name + ".prefab");
}

void PlaceEffect(const std::string& bundle, const std::string& name, Vector3 place)
{
    PlaceEffect(Load(bundle, name), place);
}

Ref<Object> AddEffect(const std::string& bundle, const std::string& name, Object& parent)
{
    const auto effect = Load(bundle, name);
    // The reference is empty when the prefab could not be loaded.
    return effect ? effect->Make(&parent) : Ref<Object>();
}
