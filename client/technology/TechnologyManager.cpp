/*
 * Gives access to the technology table and picks one row of level 1 for each secondType.
 */
#include "client/technology/TechnologyManager.h"

#include "client/core/ConfigSets.h"

const Tech& TechnologyManager::TechnologyConfig()
{
    return Config<Tech>();
}

Map<int32_t, const TechInfo*> TechnologyManager::DefaultNodes()
{
    Map<int32_t, const TechInfo*> nodes;
    // If several rows qualify, the first one met stays.
    for (const auto& [id, info] : TechnologyConfig().techInfos)
        if (info.level == 1 && !nodes.Get(info.secondType)) nodes[info.secondType] = &info;
    return nodes;
}
