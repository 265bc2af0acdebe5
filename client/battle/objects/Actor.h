#pragma once

#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/IActorBehaviour.h"
#include "engine/object/Object.h"
#include "engine/object/Signal.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/objects.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace qv {
struct CombatWeaponInfo;
struct Policy;
}

// A troop, building, facility or city on the battlefield. Keeps what the map server tells of it, and tells its
// behaviours and whoever listens that it changed: once a frame for all that came.
class Actor : public Component, public ActorKind {
public:
    Signal<> OnChanged;
    Signal<bool> OnSelected;

    // The same record for the object's whole life; news are copied into it.
    const EnterAttr& Attr() const { return _attr; }
    const MapObjId& Id() const { return _attr.id; }
    int64_t PlayerId() const { return _attr.id.owner; }
    int32_t InstId() const { return _attr.id.instance; }
    int64_t GangId() const { return _attr.gangId; }
    int32_t CampId() const { return _attr.campId; }
    int32_t WeaponType() const { return _attr.objAttr.weaType; }
    int32_t OrgType() const { return _attr.objAttr.orgType; }
    const CombatWeaponInfo& WeaponInfo() const { return *_config; }
    int32_t ArmyType() const { return _armyType; }
    int32_t SkinID() const { return _attr.showSkinId; }
    std::string PlayerName() const { return _attr.pName(); }
    int32_t PlayerRank() const { return _attr.rank; }
    int32_t InstLevel() const { return _attr.level; }
    std::string GangName() const { return _attr.gangName(); }
    std::string InstName() const { return _attr.name(); }
    // How near a tap must come.
    float ColiRadius() const { return 2 * _attr.objAttr.coliRadius; }
    // Seconds since the start at which the server's last change came.
    double LastSyncTime() const { return _lastSyncTime; }

    bool IsTroop() const { return IsTroopTp(_armyType); }
    bool IsBuilding() const { return IsBuildingTp(_armyType); }
    bool IsCenterBuilding() const { return IsCenterBuildingTp(_armyType); }
    bool IsSubBuilding() const { return IsSubBuildingTp(_armyType); }
    bool IsFacilitiyBuilding() const { return IsFacilitiyBuildingTp(_armyType); }
    bool IsAir() const { return IsAirTp(_armyType); }
    bool IsNavy() const { return IsNavyTp(_armyType); }
    bool IsMiracle() const { return IsMiracleTp(_armyType); }
    bool IsPlayer() const { return IsPlayerId(PlayerId()); }
    bool IsPlayerGang() const { return IsPlayerGangId(PlayerId()); }
    bool IsMy() const { return IsMyId(PlayerId()); }
    // It belongs to the player's alliance itself; to another member.
    bool IsMyGang() const { return IsMyGangId(PlayerId()); }
    bool IsMyGangMember() const { return IsMyGangMemberId(PlayerId(), GangId()); }
    // What its owner is to the player.
    DiplomacyType GetDiplomacy() const;
    // The player sees what it sees.
    bool IsShareView() const;

    // By the constants of MapObjState.
    int32_t StateValue() const { return _attr.objAttr.curState.value; }
    bool HasState(int32_t n) const { return MatchState(StateValue(), n); }
    void SetState(int32_t value);
    bool IsSpawn() const { return _attr.objAttr.extState == 1; }
    void SetIsSpawn(bool spawns);
    bool CanNotAttack() const;
    bool CanNotMove() const;
    bool IsDamaged() const { return _attr.objAttr.curHp != _attr.objAttr.maxHp; }
    bool CanDamage(int32_t targetArmyType) const { return CanDamageTp(WeaponType(), targetArmyType); }
    // Seconds of protection, as the last record told; -1 for none. When that came, by our clock.
    int64_t GetGodTime() const;
    double LastRecordTime() const { return _lastRecordTime; }
    bool isGod() const { return GetGodTime() != -1; }
    // A building whose work the player may see.
    bool CanRefreshBuildingStateShown() const;

    static bool CanActorBeCaptured(const Ref<Actor>& actor) { return actor && actor->HasState(MapObjState::RUIN); }

    // Where it stands: x and z on the map, y its height. The server may know it further on.
    Vector3 TransformPos() const { return _transPos; }
    Vector3 TransformPosLogic() const { return _transPos; }
    void SetTransformPos(Vector3 position);
    const Vector2D& ServerPosLogic() const { return _attr.curpos; }
    Vector3 OnMap(const Vector2D& point) const { return {point.x, Altitude(), point.y}; }
    Quaternion TransformRot() const { return _transRot; }
    void SetTransformRot(Quaternion rotation);
    Vector3 TransformForward() const { return _transRot * Vector3(0, 0, 1); }
    // Up to 50 for aircraft, -3 for what swims, else 0.
    float Altitude() const;
    // As the last whole record told: attack results carry another, which doesn't count here.
    float Speed() const { return _speed; }
    float ScoutRange() const { return _attr.objAttr.viewRadius; }
    // Counts up with each new way.
    int32_t PathVersion() const { return _pathVersion; }
    // The way begins here, before the points that the server gave.
    void BeginPathAt(const Vector2D& point);

    // What it attacks: an object or a place. None of both when it has no target, and from the end of a fight until it
    // goes on.
    bool HasTarget() const { return _hasTarget && (!_hasFought || HasState(MapObjState::ATTACK)); }
    const MapObjId& TargetId() const { return _targetId; }
    Vector3 TargetLogicPos() const { return _targetLogicPos; }
    bool AoeAttacking() const { return _aoeAttacking; }
    void SetAttackTarget(const MapObjId& target, const Vector2D& position, bool aoe);

    // None while it is hidden.
    Ref<IPresenter> CurrentPresenter() const { return _presenter; }
    void SetCurrentPresenter(Ref<IPresenter> presenter);
    // In sight of the player's side.
    bool Exposed() const { return _exposed; }
    void SetExposed(bool exposed);
    // A troop that stands for others in a pile, at far zoom.
    bool PileUp() const { return _pileUp; }
    void SetPileUp(bool pileUp);
    bool IsVisible() const { return _isVisible; }
    // A unit that can hide, seen by its own side alone. While it is selected it is drawn like others.
    bool IsConcealed() const;
    bool IsHidden() const { return IsConcealed() && !IsSelected(); }
    // Drawn as one that its enemies can't see.
    bool IsInvisiable = false;
    // A scout car that hides.
    bool IsCovert() const { return _armyType == 9 && HasState(MapObjState::SpecialBehavior1); }
    bool scoutInitialized = false;
    // Lies in wait.
    bool IsStartAmbush();
    void SetIsStartAmbush(bool started) { _isStarAmbush = started; }
    // True once when that has become an attack.
    bool IsEndAmbush();
    bool IsSelected() const { return _isSelected; }
    void SetIsSelected(bool selected);
    // One after the other, a second apart.
    void ShowPolicyEffect(const Policy& policy);

    // None when its army type has no such behaviour.
    template <class Behaviour>
    Behaviour* Find() const
    {
        for (const auto& each : Behaviours)
            if (auto* found = dynamic_cast<Behaviour*>(each.get())) return found;
        return nullptr;
    }

    // The registry hands over what the map server tells.
    void SetEnterAttr(const EnterAttr& attr);
    void Initialize();
    void SetBehaviours(std::vector<std::unique_ptr<IActorBehaviour>> behaviours);
    void OnMoveBroadcast(const Vector2D& position, const std::vector<Vector2D>& way);
    // With a way it goes on there.
    void OnMoveStopBroadcast(const Vector2D& position, const std::vector<Vector2D>& way = {});
    void OnMapStartAttack(const MapStartAttack::Data& attack);
    void OnMapAttackRes(const MapAttackResult::Data& result);
    void OnMapStartAoeAttack(const MapStartAoeAttack::Data& attack);
    void OnMapAoeAttackRes(const MapAoeAttackResult::Data& result);
    void OnNotifyChange(const EnterAttr& attr);
    // Its owner has joined another alliance.
    void OnNotifyRoleGangChange(const NotifyRoleGangChange::Data& change);
    void ExecuteDeathEvent();
    // All that has changed is told at the registry's next step.
    void ApplyChange();
    void RealApplyChange();

private:
    friend class ActorGridManager;
    friend class ActorManager;

    template <class Step>
    void ForBehaviours(Step step)
    {
        for (const auto& each : Behaviours)
            step(*each);
    }
    void TakeInfo(const BattleMapObjInfo& info, int64_t time);
    void TakeProcesses(const BattleMapObjInfo& info, int64_t time);
    void UpdateVisibleState();
    void WatchInvisibility();
    Routine ProcessDying();
    Routine ShowAddBuffEff();

    std::vector<std::unique_ptr<IActorBehaviour>> Behaviours;
    EnterAttr _attr;
    const CombatWeaponInfo* _config = nullptr;
    Ref<IPresenter> _presenter;
    std::deque<const Policy*> _policyQueue;
    Routine _corAddBuffEff;
    Timer _resetInvisibleTime;

    Vector3 _transPos{0}, _targetLogicPos{0};
    Quaternion _transRot = NoRotation;
    MapObjId _targetId;
    int64_t _lastUpdateTimeSrv = 0;
    // Of the processes' next second, in milliseconds.
    int64_t _processRest = 0;
    double _lastSyncTime = 0, _lastRecordTime = 0;
    float _altitude = 0, _speed = 0;
    int32_t _armyType = 0;
    int32_t _pathVersion = 0;
    // Its square in the sight grid.
    uint64_t _cell = 0;
    bool _hasTarget = false, _aoeAttacking = false;
    bool _hasFought = false; // against that target
    bool _exposed = false, _pileUp = false, _isVisible = false, _isSelected = false;
    bool _isStarAmbush = false, _dying = false;
    // It waits for RealApplyChange.
    bool _changed = false;
};
