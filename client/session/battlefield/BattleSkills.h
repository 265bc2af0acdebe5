#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/messages/common/map.h"
#include "protocol/messages/ls/battletechtrees.h"

#include <map>
#include <vector>

struct PickInfo;
namespace qv {
struct CommandType;
}

// What is researched in this battle, the skills that units have from it, and when each can use them again.
class BattleSkills : public Component {
public:
    // None outside a battle.
    static Ref<BattleSkills> Instance() { return instance; }

    // None before the first reply.
    Shared<BattleTechTreesRep::Data> TechData;
    Signal<> OnTechDataUpdate;
    void RequestResearchedBattleTechs();
    void RequestBattleTechSkills();

    // The commands of skills that researched techs give to a weapon type, and those that a whole selection shares.
    std::vector<const CommandType*> GetSkillCmdsByWeaponType(int32_t weaponType) const;
    std::vector<const CommandType*> GetSkillCmdsBySelectionsId(const std::vector<PickInfo>& piList) const;
    // Until the first of the selection can use the skill again.
    struct Cooldown {
        int64_t left = 0; // milliseconds
        int64_t full = 1;
    };
    Cooldown GetArmySkillRefreshLeftTime(const std::vector<PickInfo>& piList, int32_t commandId) const;
    bool CheckIfSkillAvailable(const MapObjId& instance, int32_t skillId) const;
    // Milliseconds until a unit can use the skill again.
    int64_t GetSkillLeftTime(const MapObjId& id, int32_t skillId) const;

protected:
    void OnCreate() override;

private:
    void OnBattleTechTreesRep(const Shared<BattleTechTreesRep::Data>& reply);
    void OnRecvArmySkillRes(const ArmySkillRep::Data& reply);
    void OnRecvUseSkillRes(const UserSkillRep::Data& reply);
    void SetCooldowns(int32_t instance, const Map<int32_t, int64_t>& left);

    static Ref<BattleSkills> instance;
    // Skills by weapon type, and when each unit can use its skills again, as Clock::Elapsed.
    std::map<int32_t, std::vector<int32_t>> _armySkillsDic;
    std::map<int32_t, std::map<int32_t, int64_t>> _armySkillTimeLeftDic;
};
