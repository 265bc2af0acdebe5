#include "client/battle/commands/PickOrder.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/view/effects/PlaceEffect.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Game.h"
#include "client/ui/boxes/Confirm.h"
#include "config/tables/army.h"
#include "protocol/messages/client/attack.h"

#include <algorithm>

// Attacks an enemy, or fights its way to a place. Those whose weapons can't hurt the enemy only go there.
class CmdAttackTo : public PickOrder {
public:
    CmdAttackTo() : PickOrder("ATTACKTO") {}

protected:
    void Start() override { SocketWorker::AddProtListener<AttackToRep>(this, &CmdAttackTo::OnAttackToRep); }
    void OnPick(MapTap& tap) override;
    bool IsFor(const PickInfo& pick) const override { return MapTap::IsFoe(pick); }

private:
    enum Kind { AtPlace = 0, AtTarget = 2 };
    struct Aim {
        Kind type;
        Vector2D place;
        MapObjId target;
    };

    Ref<Actor> FindTarget(const MapTap& tap) const;
    // One of the enemies that were hit.
    bool CanHurtAny(const PickInfo& unit, const MapTap& tap) const;
    void SendTo(const PickInfo& unit, const Aim& aim);
    // First to where the units can fire, then the shot.
    Routine ShowAttack(Ref<Actor> target);
    // An attack that is refused to all leaves no arrow behind: it would look as if it were on.
    void OnAttackToRep(const AttackToRep::Data& reply);

    // Of the last attack: who may still take part, and what shows it on the map.
    int32_t _attackers = 0;
    Routine _showing;
    std::vector<Ref<Object>> _signs;
};
COMPONENT(CmdAttackTo);

void CmdAttackTo::OnPick(MapTap& tap)
{
    const Ref<Actor> target = FindTarget(tap);
    bool isAimed = false, isInVain = true, canHurt = false;
    _attackers = 0;
    for (const PickInfo& unit : Attackers()) {
        Aim aim{AtPlace};
        if (target && !Session::IsTeachBattle && Actor::CanDamageTp(unit._weaponType, target->ArmyType()) &&
            !(IsQueued() && target->IsSpawn())) {
            const Vector3 place = target->TransformPosLogic();
            aim = {AtTarget, {place.x, place.z}, target->Id()};
            isAimed = !IsQueued();
        } else if (!tap.FindPlace(unit, aim.place)) {
            continue; // the others go
        }
        SendTo(unit, aim);
        isInVain = false;
        canHurt |= CanHurtAny(unit, tap);
    }
    _signs.clear();
    if (isAimed)
        _showing = StartRoutine(ShowAttack(target));
    else if (!isInVain)
        _signs.push_back(ShowWay(tap, ArrowCreator::ArrowType::Blue));
    if (!target && !isInVain && tap.IsAtPeace()) Tell("ATTACK_AT_PEACE");
    if (target && !isInVain && !canHurt) Tell("ATTACK_HARMLESS");
    Finish();
    Monitor::Attack(target ? target->WeaponType() : -1, bool(target));
}

// The first enemy of those that were hit.
Ref<Actor> CmdAttackTo::FindTarget(const MapTap& tap) const
{
    for (const PickInfo& pick : tap.picks)
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(pick._id); actor && IsFor(pick))
            return actor;
    return {};
}

bool CmdAttackTo::CanHurtAny(const PickInfo& unit, const MapTap& tap) const
{
    return std::ranges::any_of(tap.picks, [&](const PickInfo& pick) {
        return IsFor(pick) && Actor::CanDamageTp(unit._weaponType, pick._armyType);
    });
}

void CmdAttackTo::SendTo(const PickInfo& unit, const Aim& aim)
{
    const MapId map = Game::Instance()->CurrentMapId();
    if (IsQueued())
        return Queue(CommandId::AttackTo, unit,
                     {.moveMapId = map, .despos = aim.place, .moveType = aim.type, .targetId = aim.target});
    Send<AttackToReq>({.id = unit._id, .mapId = map, .dest = aim.place, .type = aim.type, .targetId = aim.target});
    _attackers++;
}

void CmdAttackTo::OnAttackToRep(const AttackToRep::Data& reply)
{
    if (reply.retCode == 0 || --_attackers != 0) return;
    _showing.Stop();
    for (const Ref<Object>& sign : _signs)
        if (sign) sign->Destroy();
}

Routine CmdAttackTo::ShowAttack(Ref<Actor> target)
{
    using enum ArrowCreator::ArrowType;
    const PickInfo& first = Executors().front();
    const Ref<Actor> attacker = ActorManager::Instance()->TryGetActor(first._id);
    const float range = attacker ? attacker->Attr().objAttr.range : first._range;
    const auto* display = Config<TCombatArmyTypeDisplay>().Get(first._armyType);
    const bool high = display && display->rangeDisplayType == 1;

    _signs.push_back(AddEffect("Effect", "target_jingong_02", target->Owner()));
    Vector3 start = StartOfWay();
    const Vector3 end = target->TransformPosLogic();
    const float distance = glm::distance(start, end);
    if (distance > range) {
        const Vector3 firing = start + Normalized({end.x - start.x, 0, end.z - start.z}) * (distance - range);
        _signs.push_back(ArrowCreator::PlayArrow(start, firing, Blue, ArrowCreator::AllLayers));
        co_await Seconds(1);
        start = firing;
    }
    const Vector3 hit = target ? target->TransformPosLogic() : end;
    _signs.push_back(ArrowCreator::PlayArrow(start, hit, Red, ArrowCreator::AllLayers, high));
}
