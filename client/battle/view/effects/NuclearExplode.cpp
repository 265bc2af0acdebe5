/*
 * Shows a first explosion at its own place, then goes through the actors at intervals and adds an
 * explosion for each centre building in the struck area. Buildings dealt with are kept in
 * _showBuildings, so later rounds add just the new ones. Place makes the explosions as children of
 * the strike and hands delay and size on to their ParticleSpawner.
 */
#include "client/battle/view/effects/NuclearExplode.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/effects/ParticleSpawner.h"
#include "config/tables/map.h"
#include "engine/assets/AssetField.h"
#include "engine/assets/Prefab.h"
#include "engine/maths/Random.h"

#include <algorithm>

COMPONENT(NuclearExplode, _effectHit, _effectMiss, _orginScale);

static void Place(const std::shared_ptr<Prefab>& effect, Object& parent, Vector3 place, float delay, float scale)
{
    if (!effect) return;
    const Ref<Object> made = effect->Make(&parent);
    made->SetPosition(place);
    if (const auto spawner = made->Get<ParticleSpawner>()) {
        spawner->_delay = delay;
        spawner->scale = scale;
    }
}

void NuclearExplode::Start()
{
    Place(_effectHit, Owner(), Owner().Position(), 0, float(_orginScale));
    // Others come into view while it lasts.
    if (ActorManager::Instance()) Every(0, 0.5, [this] { PlayEffect(); });
}

// Gives 0 when there is no map or the territory has no entry in it.
static int32_t GetMapAreaIndex(int32_t territory)
{
    const MapDataSet* map = TerrainDatabase::MapSet();
    const uint8_t* area = map ? map->_subarea.subarea.Get(territory) : nullptr;
    return area ? *area : 0;
}

void NuclearExplode::PlayEffect()
{
    ActorManager::Instance()->ForeachActor([this](Actor& actor) {
        const bool isHit =
            actor.IsCenterBuilding() && !actor.isGod() && GetMapAreaIndex(actor.Attr().belong) == NuClearFireAreaId;
        if (isHit && !std::ranges::count(_showBuildings, actor.Id())) Explode(actor);
        return false;
    });
}

void NuclearExplode::Explode(const Actor& building)
{
    _showBuildings.push_back(building.Id());
    const auto aside = [] { return 300 * RandomShare() - 150; };
    const Vector2D& position = building.ServerPosLogic();
    const bool isCity = Actor::IsCity(building.ArmyType());
    // About one in twenty gets the rare effect. The delay of 1 to 5 seconds spreads the explosions
    // out in time, and a city's is twice as large.
    Place(RandomShare() > 0.95f ? _effectMiss : _effectHit, Owner(), {position.x + aside(), 0, position.y + aside()},
          1 + 4 * RandomShare(), Owner().LocalScale().x * (isCity ? 2 : 1));
}
