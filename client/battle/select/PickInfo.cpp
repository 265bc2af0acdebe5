/*
 * Makes picks from actors in view, from a server's records or from bare ground. A pick is a
 * snapshot, while its place and diplomacy are looked up anew with each call.
 */
#include "client/battle/select/PickInfo.h"

#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/core/ConfigSets.h"
#include "client/session/player/PlayerManager.h"
#include "config/tables/weapon.h"

PickInfo PickInfo::Of(const Actor& actor)
{
    return {._id = actor.Id(),
            ._name = actor.InstName(),
            ._ownerName = actor.PlayerName(),
            ._gangName = actor.GangName(),
            ._logicPos = actor.TransformPosLogic(),
            ._pickRange = actor.ColiRadius(),
            ._weaponType = actor.WeaponType(),
            ._armyType = actor.ArmyType(),
            ._gangId = actor.GangId(),
            ._campId = actor.CampId(),
            ._state = actor.StateValue(),
            ._range = actor.Attr().objAttr.range,
            ._level = actor.InstLevel()};
}

PickInfo PickInfo::OfRecord(const MapObjId& id, const std::string& name, int32_t weaponType, int32_t state,
                            const Vector2D& place)
{
    if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(id)) return Of(*actor);
    const auto* weapon = Config<TCombatWeaponInfo>().Get(weaponType);
    // The record names no alliance or camp, so the player's own are filled in. That holds only for
    // objects of his side.
    const PlayerInfo& player = PlayerManager::MainPlayer();
    // Fields that are not named here keep their defaults, such as level 0 and an empty owner name.
    return {._id = id,
            ._name = name,
            ._logicPos = {place.x, 0, place.y},
            ._pickRange = -1,
            ._weaponType = weaponType,
            ._armyType = weapon ? weapon->armyType : 0,
            ._gangId = player._ganId,
            ._campId = player._campId,
            ._state = state};
}

PickInfo PickInfo::Ground(Vector3 logicPos)
{
    return {._logicPos = logicPos};
}

Vector3 PickInfo::LogicPos() const
{
    const Ref<Actor> actor = IsObject() ? ActorManager::Instance()->TryGetActor(_id) : nullptr;
    // An object that isn't exposed yields the stored place, so its real one is not given away.
    return actor && actor->Exposed() ? actor->TransformPosLogic() : _logicPos;
}

Vector2D PickInfo::LogicPos2D() const
{
    const Vector3 place = LogicPos();
    // The ground plane is x and z, so z becomes the y of the flat vector.
    return {place.x, place.z};
}

bool PickInfo::IsPlan() const
{
    // A planned facility has its army type before it has an id.
    return !IsObject() && ActorKind::IsFacilitiyBuildingTp(_armyType);
}

DiplomacyType PickInfo::GetDiplomacy() const
{
    return DiplomacyManager::Instance()->GetDiplomacy(_id.owner, _gangId);
}
