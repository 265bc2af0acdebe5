/*
 * Holds the server's record of one map object and folds the messages about moves, attacks and
 * changes into it. The handlers write into the record first and then call ApplyChange, directly or
 * through SetState or SetAttackTarget, which queues the object once with ActorManager.
 * RealApplyChange later tells the presenter, the listeners and the behaviours, and starts the
 * dying. SetEnterAttr has to accept a record before anything asks for WeaponInfo, as the weapon is
 * null until then, and before Initialize, which places the object by that record.
 */
#include "client/battle/objects/Actor.h"

#include "client/battle/map/Common.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/ArmyType.h"
#include "client/battle/objects/DiplomacyManager.h"
#include "client/core/ConfigSets.h"
#include "config/tables/army.h"
#include "config/tables/weapon.h"
#include "engine/Clock.h"
#include "engine/ProfileScope.h"

#include <algorithm>
#include <cmath>

DiplomacyType Actor::GetDiplomacy() const
{
    return DiplomacyManager::Instance()->GetDiplomacy(PlayerId(), GangId());
}

bool Actor::IsShareView() const
{
    const DiplomacyType relation = GetDiplomacy();
    return relation == DiplomacyType::Owner || relation == DiplomacyType::Friend;
}

bool Actor::IsConcealed() const
{
    return IsTroop() && WeaponInfo().invisibility == 1 && IsShareView() && !HasState(MapObjState::ATTACK) &&
           Attr().invisibilityTime < 1;
}

void Actor::SetState(int32_t value)
{
    _attr.objAttr.curState.value = value;
    ApplyChange();
}

void Actor::SetIsSpawn(bool spawns)
{
    _attr.objAttr.extState = spawns;
    ApplyChange();
}

// True when the buff is in the list: these buffs take an ability away, so to have one is to lack
// the ability.
static bool Lacks(const Actor& actor, int32_t what)
{
    const auto& buffs = actor.Attr().objAttr.buffs;
    return std::find(buffs.begin(), buffs.end(), what) != buffs.end();
}

bool Actor::CanNotAttack() const
{
    return Lacks(*this, BuffState::CanNotAttack);
}

bool Actor::CanNotMove() const
{
    return Lacks(*this, BuffState::CanNotMove);
}

// The first match in the list decides, not the longest. A lifetime of 0 still counts as
// protection, because isGod compares with -1 alone.
int64_t Actor::GetGodTime() const
{
    for (const auto& buff : _attr.objAttr.nbuffs)
        if (buff->buffId == 2 || buff->buffId == 4) return buff->lifetime;
    return -1;
}

// The player's own and the alliance's objects pass whatever their kind; those of friends pass only
// as carriers or bases.
bool Actor::CanRefreshBuildingStateShown() const
{
    if (!IsBuilding() && _armyType != ArmyType::Carrier) return false;
    if (IsMy() || IsMyGang()) return true;
    const bool isShownToFriends = _armyType == ArmyType::Carrier || ArmyType::IsBase(_armyType);
    return isShownToFriends && GetDiplomacy() == DiplomacyType::Friend;
}

void Actor::SetEnterAttr(const EnterAttr& attr)
{
    const ProfileScope scope("Actor.SetEnterAttr");
    // An equal record ends here, so it neither counts up the path version nor tells anybody.
    if (qvio::Equals(_attr, attr)) return;
    // The weapon is looked up before the record is copied, so that an unknown one leaves the
    // record, weapon and army type matching each other.
    if (!_config || attr.objAttr.weaType != WeaponType()) {
        const auto* weapon = Config<TCombatWeaponInfo>().Get(attr.objAttr.weaType);
        // It stays as it is rather than become what no table knows.
        if (!weapon) return;
        _config = weapon;
        _armyType = weapon->armyType;
    }
    qvio::CopyFrom(_attr, attr);
    _speed = attr.objAttr.speed;
    _lastRecordTime = _lastSyncTime = Clock::Now(); // it tells how far the work is, also when nothing else has changed
    // The record brings its own process times, so milliseconds left over from the earlier ones no
    // longer belong to them.
    _processRest = 0;
    _pathVersion++;
    WatchInvisibility();
    ApplyChange();
}

void Actor::Initialize()
{
    const ProfileScope scope("Actor.Initialize");
    // An army type that is missing from the table leaves the altitude as it was. This comes before
    // OnMap, which asks for the height.
    if (const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(_armyType))
        _altitude = type->serviceType == 3   ? Common::ACTOR_Y_AIR
                    : type->serviceType == 2 ? Common::ACTOR_Y_NAVY
                                             : Common::ACTOR_Y_GROUND;
    SetTransformPos(OnMap(_attr.curpos));
    // Whoever was not turned yet has a direction near zero.
    const Vector3 way(_attr.orientation.x, 0, _attr.orientation.y);
    // Both parts are rounded to whole numbers: (0.3, -0.4) becomes (0, 0) and keeps NoRotation,
    // while (0.7, 0.7) becomes (1, 1) and turns the object.
    const bool turned = std::floor(way.x + 0.5f) != 0 || std::floor(way.z + 0.5f) != 0;
    SetTransformRot(turned ? LookAlong(way) : NoRotation);
}

void Actor::SetBehaviours(std::vector<std::unique_ptr<IActorBehaviour>> behaviours)
{
    // The whole list is stored before the first Begin, so a behaviour can already Find the others
    // there.
    Behaviours = std::move(behaviours);
    static StaticProfKeyGen<const std::type_info*> beginBehaviourProfKey("ActorManager::beginBehaviour_");
    ForBehaviours([](IActorBehaviour& each) {
        const ProfileScope scope(beginBehaviourProfKey.getKey(&typeid(each)));
        each.Begin();
    });
}

void Actor::ApplyChange()
{
    // Only a new server time moves the sync time; a change made on the client, such as SetIsSpawn,
    // leaves it alone.
    if (_attr.lastUpdateTime != _lastUpdateTimeSrv) {
        _lastUpdateTimeSrv = _attr.lastUpdateTime;
        _lastSyncTime = Clock::Now();
    }
    // Further changes before the next RealApplyChange ride along with the request already made.
    if (_changed) return;
    _changed = true;
    ActorManager::Instance()->RequestActorRealApplyChange(*this);
}

void Actor::RealApplyChange()
{
    const ProfileScope scope("Actor.ApplyChange");
    // Cleared before anyone is told, so that a change made by a listener or behaviour is queued
    // again and not lost.
    _changed = false;
    // Remembers that the fight against the current target has begun; once ATTACK goes, HasTarget
    // turns false until it returns or SetAttackTarget names a new target.
    _hasFought |= HasState(MapObjState::ATTACK);
    if (_presenter) _presenter->CheckInvisable(*this);
    {
        const ProfileScope notify("Actor.ApplyChange.NotifyChange");
        OnChanged.Raise();
    }
    static StaticProfKeyGen<const std::type_info*> handleOnChangedProfKey("Actor.ApplyChange.");
    ForBehaviours([](IActorBehaviour& each) {
        const ProfileScope scope(handleOnChangedProfKey.getKey(&typeid(each)));
        each.HandleOnChanged();
    });
    // DEAD may still be set at later changes; _dying makes sure that the routine starts only once.
    if (!HasState(MapObjState::DEAD) || _dying) return;
    _dying = true;
    StartRoutine(ProcessDying());
}

// Both arguments are bit numbers, not masks: With(5, 1, 0) sets bit 1 to make 7, then clears bit 0
// and gives 6.
static int32_t With(int32_t state, int32_t on, int32_t off)
{
    return (state | 1 << on) & ~(1 << off);
}

void Actor::OnMoveBroadcast(const Vector2D& position, const std::vector<Vector2D>& way)
{
    if (!IsTroop()) return;
    _attr.curpos = position;
    _attr.destList = way;
    _pathVersion++;
    SetState(With(StateValue(), MapObjState::MOVE, MapObjState::IDLE));
}

// Without a way, only the position and state change: the old points and the path version stay.
void Actor::OnMoveStopBroadcast(const Vector2D& position, const std::vector<Vector2D>& way)
{
    if (!way.empty()) return OnMoveBroadcast(position, way);
    if (!IsTroop()) return;
    _attr.curpos = position;
    SetState(With(StateValue(), MapObjState::IDLE, MapObjState::MOVE));
}

// The attacker takes over the state and the target; anyone else takes only the defender's
// position.
void Actor::OnMapStartAttack(const MapStartAttack::Data& attack)
{
    const FightObjAttr& fight = attack.fightAttrObj;
    if (Id() == fight.attackerId) {
        qvio::CopyFrom(_attr.objAttr.curState, attack.curState);
        _attr.curpos = fight.attackerPos;
        SetAttackTarget(fight.defenderId, fight.defenderPos, false);
    } else {
        _attr.curpos = fight.defenderPos;
        ApplyChange();
    }
}

void Actor::OnMapAttackRes(const MapAttackResult::Data& result)
{
    // Results older than the record are dropped, while one of the same time still counts.
    // OnNotifyChange is stricter and wants a later time.
    if (result.time < _attr.lastUpdateTime) return;
    const bool attacks = Id() == result.fightAttrObj.attackerId;
    _attr.curpos = attacks ? result.fightAttrObj.attackerPos : result.fightAttrObj.defenderPos;
    // Must come before TakeInfo, which overwrites the update time from which the passed time is
    // reckoned.
    if (!attacks) TakeProcesses(result.defenderInfo, result.time);
    TakeInfo(attacks ? result.attackerInfo : result.defenderInfo, result.time);
}

void Actor::OnMapStartAoeAttack(const MapStartAoeAttack::Data& attack)
{
    qvio::CopyFrom(_attr.objAttr.curState, attack.curState);
    SetAttackTarget(attack.defenderId, attack.targetPos, true);
}

void Actor::OnMapAoeAttackRes(const MapAoeAttackResult::Data& result)
{
    if (result.time < _attr.lastUpdateTime) return;
    // The attacker takes only its own info, even if it is also among those hit.
    if (Id() == result.attackerId) return TakeInfo(result.attackerInfo, result.time);
    const Shared<BattleMapObjInfo>* own = result.defenderInfoList.Get(Id());
    if (!own) return;
    TakeProcesses(**own, result.time);
    TakeInfo(**own, result.time);
}

void Actor::OnNotifyChange(const EnterAttr& attr)
{
    if (attr.lastUpdateTime > _attr.lastUpdateTime) SetEnterAttr(attr);
}

void Actor::OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change)
{
    _attr.gangId = change.gangId;
    _attr._gangName = change._gangName;
    _attr._gangIcon = change._gangIcon;
    ApplyChange();
}

// A blow tells the processes of a facility; those of others have gone on by the time since the last news.
void Actor::TakeProcesses(const BattleMapObjInfo& info, int64_t time)
{
    if (IsFacilitiyBuilding()) return qvio::CopyFrom(_attr.objAttr.curState, info.curState);
    // Processes count whole seconds and the rest is carried over. From 10000 to 12700 adds 2 and
    // keeps 700; a next result at 13100 makes 400 + 700 = 1100, which adds 1 and keeps 100.
    const int64_t passed = time - _attr.lastUpdateTime + _processRest;
    _processRest = passed % 1000;
    for (auto& [state, process] : _attr.objAttr.curState.processes)
        process->curTime = ToInt(double(process->curTime) + double(passed / 1000));
}

void Actor::TakeInfo(const BattleMapObjInfo& info, int64_t time)
{
    MapObjAttr& attr = _attr.objAttr;
    attr.speed = info.speed;
    attr.curHp = info.curHp;
    attr.maxHp = info.maxHp;
    _attr.lastUpdateTime = time;
    // Comes last, since SetState also calls ApplyChange, which compares the update time just
    // written.
    SetState(info.curState.value);
}

void Actor::SetAttackTarget(const MapObjId& target, const Vector2D& position, bool aoe)
{
    const ProfileScope scope("Actor.SetAttackTarget");
    _hasFought = false;
    _hasTarget = true;
    _targetId = target;
    _targetLogicPos = {position.x, 0, position.y};
    _aoeAttacking = aoe;
    ApplyChange();
}
