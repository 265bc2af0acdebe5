#pragma once

#include "client/battle/objects/ActorBehaviour.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/IGridMapObj.h"
#include "engine/object/Event.h"
#include "engine/object/Object.h"
#include "protocol/codec/Type.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/objects.h"
#include "protocol/messages/client/order_queue.h"

#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace qv {
struct CombatWeaponInfo;
struct Policy;
}

// A troop, building, facility or city on the battlefield. Keeps what the map server tells of it, and tells its
// behaviours and whoever listens when that changed: once a frame for all that came.
class Actor : public Component, public IGridMapObj, public ActorKind {
public:
    // Raised once for all that changed in a frame.
    Event<> OnChanged;
    Event<bool> OnSelected;

    // The record stays the same for the object's life; news are copied into it.
    const EnterAttr& Attr() const { return _attr; }
    const MapObjId& Id() const { return _attr.id; }
    int64_t PlayerId() const { return _attr.id.owner; }
    int32_t InstId() const { return _attr.id.instance; }
    int64_t GangId() const { return _attr.gangId; }
    int32_t CampId() const { return _attr.campId; }
    int32_t WeaponType() const { return _attr.objAttr.weaType; }
    int32_t OrgType() const { return _attr.objAttr.orgType; }
    const CombatWeaponInfo& WeaponInfo() const { return *_config; }
    int32_t ArmyType() const;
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

    bool IsTroop() const { return IsTroopTp(ArmyType()); }
    bool IsBuilding() const { return IsBuildingTp(ArmyType()); }
    bool IsCenterBuilding() const { return IsCenterBuildingTp(ArmyType()); }
    bool IsSubBuilding() const { return IsSubBuildingTp(ArmyType()); }
    bool IsFacilitiyBuilding() const { return IsFacilitiyBuildingTp(ArmyType()); }
    bool IsNavy() const { return IsNavyTp(ArmyType()); }
    bool IsMiracle() const { return IsMiracleTp(ArmyType()); }
    bool IsPlayer() const { return IsPlayerId(PlayerId()); }
    bool IsPlayerGang() const { return IsPlayerGangId(PlayerId()); }
    bool IsMy() const { return IsMyId(PlayerId()); }
    // It belongs to the player's alliance itself, or to another member.
    bool IsMyGang() const { return IsMyGangId(PlayerId()); }
    bool IsMyGangMember() const { return IsMyGangMemberId(PlayerId(), GangId()); }

    // The constants of MapObjState.
    int32_t StateValue() const { return _attr.objAttr.curState.value; }
    bool HasState(int32_t n) const { return MatchState(StateValue(), n); }
    void SetState(int32_t value);
    bool IsSpawn() const { return _attr.objAttr.extState == 1; }
    void SetIsSpawn(bool spawns);
    bool CanNotAttack() const;
    bool CanNotMove() const;
    bool CanDamage(int32_t targetArmyType) const { return CanDamageTp(WeaponType(), targetArmyType); }
    // Seconds of protection when the record came; -1 for none.
    int64_t GetGodTime() const;
    bool isGod() const { return GetGodTime() != -1; }
    // A building that may show what it does: the player's side's, and some kinds of friends.
    bool CanRefreshBuildingStateShown() const;

    // A centre building and the buildings of its owner around it.
    static bool IsOnesSubBuilding(const Actor* sub, const Actor* centre);
    static void GetSubBuildings(const Actor& centre, std::vector<Ref<Actor>>& list);
    static Ref<Actor> GetActorCenterBuilding(Actor& building);
    static void GetAllBuildingsInGroup(Actor& building, bool includeCentre, std::vector<Ref<Actor>>& list);
    static bool CanActorBeCaptured(const Actor* actor) { return actor && actor->HasState(MapObjState::RUIN); }

    // Where it is drawn, and the same on the map; where the server has last seen it.
    Vector3 TransformPos() const { return _transPos; }
    void SetTransformPos(Vector3 position);
    Vector3 TransformPosLogic() const { return _transPosLogic; }
    const Vector2D& ServerPosLogic() const { return _attr.curpos; }
    Quaternion TransformRot() const { return _transRot; }
    void SetTransformRot(Quaternion rotation);
    Vector3 TransformForward() const { return _transRot * Vector3(0, 0, 1); }
    // Over the ground: 50 for aircraft, -3 for ships.
    float Altitude() const { return _altitude; }
    float Speed() const { return _speed; }
    float ScoutRange() const { return _scoutRange; }
    void SetScoutRange(float range) { _scoutRange = range; }
    // Counts up with each new way.
    int32_t PathVersion() const { return _pathVersion; }

    bool HasTarget() const { return _hasTarget; }
    const MapObjId& TargetId() const { return _targetId; }
    Vector3 TargetLogicPos() const { return _targetLogicPos; }
    // It attacks a place, not one object.
    bool AoeAttacking() const { return _aoeAttacking; }
    void SetAttackTarget(const MapObjId* target, const Vector2D& position, bool aoe);

    // Orders that wait, the running one first.
    const std::vector<Shared<ExecuteListBean>>& ExecuteQueue() const { return _executeQueue; }
    void SetActorExecuteQueue(std::vector<Shared<ExecuteListBean>> queue) { _executeQueue = std::move(queue); }

    // None while it is hidden.
    Ref<IPresenter> CurrentPresenter() const { return _presenter; }
    void SetCurrentPresenter(Ref<IPresenter> presenter);
    // In sight of the player's side; piled up with others at far zoom. A building is shown in a pile too.
    bool Exposed() const { return _exposed; }
    void SetExposed(bool exposed);
    bool PileUp() const { return _pileUp; }
    void SetPileUp(bool pileUp);
    bool IsVisible() const { return _isVisible; }
    // Hidden from its enemies; the presenter decides it.
    bool IsInvisiable = false;
    // Moves under cover.
    bool IsCovert = false;
    bool scoutInitialized = false;
    bool IsStartAmbush();
    void SetIsStartAmbush(bool started) { _isStarAmbush = started; }
    // True once after an ambush that became an attack.
    bool IsEndAmbush();
    bool IsSelected() const { return _isSelected; }
    void SetIsSelected(bool selected);
    void CheckBuildingState();
    // Effects of policies on it that wait to be shown. Its head panel takes some too.
    std::deque<const Policy*> _policyQueue;
    void ShowPolicyEffect(const Policy& policy);

    template <class Behaviour>
    Behaviour* Find() const
    {
        for (const auto& each : Behaviours)
            if (auto* found = dynamic_cast<Behaviour*>(each.get())) return found;
        return nullptr;
    }

    // What the registry hands over.
    void SetEnterAttr(const EnterAttr& attr);
    virtual void Initialize();
    virtual void ProcessProtocol(int32_t type, const qvio::Body& body);
    void SetBehaviours(std::vector<std::unique_ptr<IActorBehaviour>> behaviours);
    void ApplyChange();
    void RealApplyChange();

    Vector3 getPosition() const override { return _transPos; }
    void OnEnterSight() override {}
    void OnLeaveSight() override {}
    int32_t map_obj_body_size() const override { return 1; }

protected:
    EnterAttr _attr;
    void IncPathVersion() { _pathVersion++; }

private:
    std::vector<std::unique_ptr<IActorBehaviour>> Behaviours;
    const CombatWeaponInfo* _config = nullptr;
    std::vector<Shared<ExecuteListBean>> _executeQueue;
    Ref<IPresenter> _presenter;

    Vector3 _transPos{0}, _transPosLogic{0}, _targetLogicPos{0};
    Quaternion _transRot = NoRotation;
    MapObjId _targetId;
    int64_t _lastUpdateTimeSrv = 0;
    double _lastSyncTime = 0;
    float _altitude = 0, _speed = 0, _scoutRange = 0;
    int32_t _pathVersion = 0;
    bool _hasTarget = false, _aoeAttacking = false;
    bool _exposed = false, _pileUp = false, _isVisible = false, _isSelected = false;
    bool _isStarAmbush = false, _dying = false;
};
