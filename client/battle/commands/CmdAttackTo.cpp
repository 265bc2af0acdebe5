/*
 * Turns one tap into an attack or a move for each attacking unit. OnPick looks for an enemy among
 * the tapped objects, fills an Aim for each unit and gives it to SendTo, which queues it or sends
 * it at once. The arrows come last: ShowAttack draws them for an immediate attack, the ordinary
 * way is shown for the rest.
 */
#include "client/battle/commands/PickOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "config/tables/army.h"
#include "protocol/messages/client/attack.h"

// Attacks an enemy, or fights its way to a place. Those whose weapons can't hurt the enemy only go there.
class CmdAttackTo : public PickOrder {
public:
    CmdAttackTo() : PickOrder("ATTACKTO") {}

protected:
    void OnPick(MapTap& tap) override;
    bool IsFor(const PickInfo& pick) const override
    {
        const DiplomacyType relation = pick.GetDiplomacy();
        return relation == DiplomacyType::Enemy || relation == DiplomacyType::Surrender;
    }

private:
    enum Kind { AtPlace = 0, AtTarget = 2 };
    struct Aim {
        Kind type;
        Vector2D place;
        MapObjId target;
    };

    Ref<Actor> FindTarget(const MapTap& tap) const;
    static void SendTo(const PickInfo& unit, const Aim& aim);
    // First to where the units can fire, then the shot.
    Routine ShowAttack(Ref<Actor> target);
};
COMPONENT(CmdAttackTo);

void CmdAttackTo::OnPick(MapTap& tap)
{
    const Ref<Actor> target = FindTarget(tap);
    bool isAimed = false;
    for (const PickInfo& unit : Attackers()) {
        Aim aim{AtPlace};
        // Decided unit by unit, so one tap can make some shoot and others only go. With no target,
        // in the teaching battle, with a weapon that can't hurt this kind of army, or when a
        // queued order meets a target whose IsSpawn is true, the unit gets the tapped place
        // instead.
        if (target && !Session::IsTeachBattle && Actor::CanDamageTp(unit._weaponType, target->ArmyType()) &&
            !(IsQueued() && target->IsSpawn())) {
            const Vector3 place = target->TransformPosLogic();
            aim = {AtTarget, {place.x, place.z}, target->Id()};
            // One unit that attacks at once is enough for the red arrow. A queued order leaves
            // this false and gets the blue way, even with a target.
            isAimed = !IsQueued();
        } else if (!tap.FindPlace(unit, aim.place)) {
            continue; // the others go
        }
        SendTo(unit, aim);
    }
    if (isAimed)
        StartRoutine(ShowAttack(target));
    else
        ShowWay(tap, ArrowCreator::ArrowType::Blue);
    Finish();
    Monitor::Attack(target ? target->WeaponType() : -1, bool(target));
}

// The first enemy of those that were hit.
Ref<Actor> CmdAttackTo::FindTarget(const MapTap& tap) const
{
    // A pick without an actor is passed over even if it is an enemy, since OnPick needs the
    // actor's position and army type.
    for (const PickInfo& pick : tap.picks)
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id); actor && IsFor(pick))
            return actor;
    return {};
}

void CmdAttackTo::SendTo(const PickInfo& unit, const Aim& aim)
{
    const MapId map = Game::Instance()->CurrentMapId();
    if (IsQueued())
        Queue(CommandId::AttackTo, unit,
              {.moveMapId = map, .despos = aim.place, .moveType = aim.type, .targetId = aim.target});
    else
        Send<AttackToReq>({.id = unit._id, .mapId = map, .dest = aim.place, .type = aim.type, .targetId = aim.target});
}

Routine CmdAttackTo::ShowAttack(Ref<Actor> target)
{
    using enum ArrowCreator::ArrowType;
    // The first executor stands for all: its range and army type shape the arrows of the whole
    // group.
    const PickInfo& first = Executors().front();
    const Ref<Actor> attacker = ActorManager::Instance()->TryGetActor(first._id);
    const float range = attacker ? attacker->Attr().objAttr.range : first._range;
    const auto* display = Config<TCombatArmyTypeDisplay>().Get(first._armyType);
    const bool high = display && display->rangeDisplayType == 1;

    AddEffect("Effect", "target_jingong_02", target->Owner());
    Vector3 start = StartOfWay();
    const Vector3 end = target->TransformPosLogic();
    const float distance = glm::distance(start, end);
    if (distance > range) {
        // Stops where the target just comes into range. At a distance of 100 and a range of 30
        // this point lies 70 along the way; the direction leaves height out.
        const Vector3 firing = start + Normalized({end.x - start.x, 0, end.z - start.z}) * (distance - range);
        ArrowCreator::PlayArrow(start, firing, Blue, ArrowCreator::AllLayers);
        co_await Seconds(1);
        start = firing;
    }
    // The target may have moved or gone during the wait. It is tested again, and the place
    // remembered before the wait serves if it is gone.
    ArrowCreator::PlayArrow(start, target ? target->TransformPosLogic() : end, Red, ArrowCreator::AllLayers, high);
}
