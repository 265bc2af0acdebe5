#pragma once

#include "client/names.h"
#include "config/tables/tech.h"

// The technologies that conditions of buildings and facilities name.
class TechnologyManager {
public:
    static const Tech& TechnologyConfig();
    // Each technology's first level.
    static Map<int32_t, const TechInfo*> DefaultNodes();
};
