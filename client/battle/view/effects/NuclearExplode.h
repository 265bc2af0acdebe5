#pragma once

#include "client/names.h"
#include "engine/object/Object.h"
#include "protocol/messages/common/map.h"

#include <memory>
#include <vector>

namespace engine {
class Prefab;
}
class Actor;

// A nuclear strike on an area of the map: a great explosion, and one at each city and centre building that stands
// there.
class NuclearExplode : public Component {
public:
    // Each has a ParticleSpawner. The second one is rare.
    std::shared_ptr<Prefab> _effectHit, _effectMiss;
    // Of the first explosion.
    int32_t _orginScale = 1;
    int32_t NuClearFireAreaId = 0;

protected:
    void Start() override;

private:
    void PlayEffect();
    void Explode(const Actor& building);

    std::vector<MapObjId> _showBuildings;
};
