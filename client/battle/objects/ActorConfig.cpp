/*
 * Puts together the behaviours of an actor from its army type. Those that all have come first,
 * then those for troops, facilities, buildings and centres, and last those of its row in the
 * table, or a single fallback. The order of the list matters, because the actor calls its
 * behaviours in that order. The actor must know its army type by then.
 */
#include "client/battle/objects/ActorConfig.h"

#include "client/battle/objects/ArmyType.h"
#include "client/battle/objects/behaviours/BhAirSupply.h"
#include "client/battle/objects/behaviours/BhBuildingMarks.h"
#include "client/battle/objects/behaviours/BhCannonade.h"
#include "client/battle/objects/behaviours/BhCitySigns.h"
#include "client/battle/objects/behaviours/BhGod.h"
#include "client/battle/objects/behaviours/BhMove.h"
#include "client/battle/objects/behaviours/BhNapalm.h"
#include "client/battle/objects/behaviours/BhPick.h"
#include "client/battle/objects/behaviours/BhPlane.h"
#include "client/battle/objects/behaviours/BhScout.h"
#include "client/battle/objects/behaviours/BhScoutCar.h"
#include "client/battle/objects/behaviours/BhSoldier.h"
#include "client/battle/objects/behaviours/BhSpawn.h"
#include "client/battle/objects/behaviours/BhStateChangeEffect.h"
#include "client/battle/objects/behaviours/BhSubmarine.h"
#include "client/battle/objects/behaviours/BhSymbol.h"
#include "client/battle/objects/behaviours/BhTanks.h"
#include "client/battle/objects/behaviours/BhTurretAttack.h"
#include "engine/ProfileScope.h"

#include <algorithm>

using Behaviours = std::vector<std::unique_ptr<IActorBehaviour>>;
using Add = void (*)(Behaviours&, Actor&);

// Each behaviour type gets its own copy of this function and so its own static key holder. The
// profile scope covers the constructor and ends on return.
template <class Kind>
static std::unique_ptr<IActorBehaviour> Init(Actor& actor)
{
    static StaticProfKeyGen<const std::type_info*> initBehaviourProfKey("ActorManager::initBehaviour_");
    const ProfileScope scope(initBehaviourProfKey.getKey(&typeid(Kind)));
    return std::make_unique<Kind>(actor);
}

// The comma fold runs from left to right, so the behaviours are appended in the order in which
// they are written.
template <class... Kinds>
static void Give(Behaviours& behaviours, Actor& actor)
{
    (behaviours.push_back(Init<Kinds>(actor)), ...);
}

// The pointer leads to one instance of Give, which lets a table row chosen at run time stand for
// types fixed at compile time.
struct Kind {
    std::vector<int32_t> armyTypes;
    Add add;
};

// Beside what all have.
static const Kind Kinds[] = {
    {{1, 8, 11, 13, 14, 19}, Give<BhMove, BhSoldier, BhAttack>},
    {{12, 15}, Give<BhMove, BhSoldier, BhCannonade, BhAttack>},
    {{4, 5, 6, 7, 18}, Give<BhMove, BhTanks, BhAttack>},
    {{9}, Give<BhMove, BhScoutCar, BhAttack>},
    {{3, 10, 16, 201, 202, 203, 204, 205}, Give<BhMove, BhAttack>},
    {{207}, Give<BhMove, BhAttack, BhSubmarine>},
    {{101, 103, 104, 105, 106}, Give<BhMove, BhPlane, BhNapalm>},
    {{102, 107, 109}, Give<BhMove, BhAirSupply>},
    {{2, 20, 108, 208}, Give<BhMove>},
    {{17, 401, 413, 501}, Give<BhStateChangeEffect, BhTurretAttack>},
    {{301, 303, 309, 310}, Give<BhGod, BhStateChangeEffect>},
};

Behaviours ActorConfig::AddBehavioursByArmyType(Actor& actor)
{
    Behaviours behaviours;
    Give<BhPick, BhScout, BhSymbol>(behaviours, actor);
    // These tests don't exclude each other: an actor gets the behaviours of each one that it
    // passes, before those of its table row.
    if (actor.IsTroop() || actor.IsFacilitiyBuilding()) Give<BhSpawn>(behaviours, actor);
    if (actor.IsBuilding() || actor.ArmyType() == ArmyType::Carrier) Give<BhBuildingMarks>(behaviours, actor);
    if (actor.IsCenterBuilding()) Give<BhCitySigns>(behaviours, actor);
    // The first row that holds the army type wins. No type stands in two rows now; a second entry
    // further down would have no effect. Type 206 is in none and gets the fallback.
    const auto kind = std::ranges::find_if(
        Kinds, [&](const Kind& each) { return std::ranges::count(each.armyTypes, actor.ArmyType()) > 0; });
    // All others stand there and change.
    (kind == std::end(Kinds) ? Give<BhStateChangeEffect> : kind->add)(behaviours, actor);
    return behaviours;
}
