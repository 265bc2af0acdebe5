/*
 * Makes the player's selected units follow a troop of the player or of a friend. OnPick walks
 * through the tapped objects and takes the first that at least one unit can follow; CanFollow
 * decides this from the configured army types. If none will do, the order isn't finished and
 * another tap can follow.
 */
#include "client/battle/commands/PickOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/core/ConfigSets.h"
#include "client/session/scenes/Game.h"
#include "client/ui/boxes/Confirm.h"
#include "config/tables/army.h"
#include "protocol/messages/client/move.h"

#include <set>

// Stays with a troop of the own side, wherever it goes.
class CmdFollow : public PickOrder {
public:
    CmdFollow() : PickOrder("FOLLOW") {}

protected:
    void OnPick(MapTap& tap) override;
    void OnMissed() override { Tell("FOLLOW_TIP3"); }
    bool IsFor(const PickInfo& pick) const override
    {
        const DiplomacyType relation = pick.GetDiplomacy();
        return ActorKind::IsTroopTp(pick._armyType) &&
               (relation == DiplomacyType::Owner || relation == DiplomacyType::Friend);
    }

private:
    // All own units that are selected, whatever they are doing.
    static std::vector<PickInfo> Followers()
    {
        std::vector<PickInfo> units = Selector::Instance()->Selections();
        // The selection may hold units of others, which the player can't command.
        std::erase_if(units, [](const PickInfo& unit) { return !ActorKind::IsMyId(unit._id.owner); });
        return units;
    }
    // Whether one of the units can. The player is told which kinds can't.
    static bool CanFollow(const Actor& target);
};
COMPONENT(CmdFollow);

void CmdFollow::OnPick(MapTap& tap)
{
    bool isAlone = false;
    for (const PickInfo& pick : tap.picks) {
        const Ref<Actor> target = ActorManager::Instance()->TryGetActor(pick._id);
        if (!target || !IsFor(pick)) continue;
        FollowToReq::Data follow{.mapId = Game::Instance()->CurrentMapId(), .followTargetId = target->Id()};
        // The target may be among the selected units and must not follow itself.
        for (const PickInfo& unit : Followers())
            if (unit._id != target->Id()) follow.followIds.push_back(unit._id);
        // Set when nobody is left to follow this target, as when it is the only unit selected. The
        // hint below appears only if no other tapped object led to a request.
        isAlone |= follow.followIds.empty();
        // CanFollow talks to the player, so it is asked last, when there is someone to follow.
        if (follow.followIds.empty() || !CanFollow(*target)) continue;
        Send<FollowToReq>(follow);
        return Finish();
    }
    if (isAlone) Tell("FOLLOW_CANNOT_FOLLOW_SELF");
}

bool CmdFollow::CanFollow(const Actor& target)
{
    const auto& types = Config<TCombatArmyTypeNew>();
    const CombatArmyTypeNew* followed = types.Get(target.ArmyType());
    if (!followed) return false;
    const std::string service = std::to_string(followed->serviceType);
    bool canAny = false;
    // A set, so ten units of one service cause one message and not ten.
    std::set<int32_t> refusing;
    for (const PickInfo& unit : Followers()) {
        const CombatArmyTypeNew* type = types.Get(unit._armyType);
        // A unit without configuration neither allows the order nor causes a message.
        if (!type) continue;
        // The target's service is looked up in the text of services that the unit can follow: for
        // service 2 it must contain "2".
        if (type->followableServiceType().find(service) != std::string::npos)
            canAny = true;
        else
            refusing.insert(type->serviceType);
    }
    for (int32_t each : refusing)
        Tell("FOLLOW_TIP" + std::to_string(each));
    // One able unit is enough, and the request then names all followers, also those refused here.
    return canAny;
}
