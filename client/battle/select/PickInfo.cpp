#include "client/battle/select/PickInfo.h"

#include "client/battle/objects/Actor.h"
#include "client/battle/relations/DiplomacyManager.h"

PickInfo PickInfo::Of(const Actor& actor)
{
    return {._id = actor.Id(),
            ._name = actor.InstName(),
            ._logicPos = actor.TransformPosLogic(),
            ._pickRange = actor.ColiRadius(),
            ._weaponType = actor.WeaponType(),
            ._armyType = actor.ArmyType(),
            ._gangId = actor.GangId(),
            ._campId = actor.CampId(),
            ._state = actor.StateValue(),
            ._range = actor.Attr().objAttr.range};
}

PickInfo PickInfo::Ground(Vector3 logicPos)
{
    return {._logicPos = logicPos};
}

bool PickInfo::IsPlan() const
{
    return !IsObject() && ActorKind::IsFacilitiyBuildingTp(_armyType);
}

DiplomacyType PickInfo::GetDiplomacy() const
{
    return DiplomacyManager::Instance()->GetDiplomacy(_id.owner, _gangId, _campId);
}
