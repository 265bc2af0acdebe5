/*
 * Turns the servers' replies about techs and skills into two maps: skills by weapon type, and the
 * time at which each unit's skill is ready. The tech reply rebuilds the first map, and the two
 * skill replies update the second. The queries only read these maps, so they answer with nothing,
 * or with "ready", until a reply has come.
 */
#include "client/session/battlefield/BattleSkills.h"

#include "client/core/ConfigSets.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScene.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/skill.h"
#include "config/tables/tech.h"
#include "engine/Clock.h"

#include <algorithm>

Ref<BattleSkills> BattleSkills::instance;

void BattleSkills::OnCreate()
{
    instance = this;
    SocketWorker::AddProtListener<BattleTechTreesRep>(this, &BattleSkills::OnBattleTechTreesRep);
    SocketWorker::AddProtListener<ArmySkillRep>(this, &BattleSkills::OnRecvArmySkillRes);
    SocketWorker::AddProtListener<UserSkillRep>(this, &BattleSkills::OnRecvUseSkillRes);
}

void BattleSkills::RequestResearchedBattleTechs()
{
    AskToShow<SelectBattleTechTreesReq, BattleTechTreesRep>(this);
}

void BattleSkills::RequestBattleTechSkills()
{
    SocketWorker::Instance()->SendProtocol<ArmySkillReq>({});
}

void BattleSkills::OnBattleTechTreesRep(const Shared<BattleTechTreesRep::Data>& reply)
{
    TechData = reply;
    // Each reply replaces the whole picture; without this, skills of techs that are no longer
    // listed would stay.
    _armySkillsDic.clear();
    for (const auto& [id, researched] : reply->battleTechTreesMap) {
        const BattleTechTreesLevel* tech = Config<TBattleTechTreesLevel>().Get(id);
        if (!tech || tech->skillId == 0) continue;
        // One tech can serve several weapon types: "2,5" with skill 7 puts 7 under both 2 and 5.
        for (const int32_t weaponType : config::ReadInts(tech->_weaponType, ',')) {
            auto& skills = _armySkillsDic[weaponType];
            // Several techs may give the same skill, which is listed once.
            if (!std::ranges::count(skills, tech->skillId)) skills.push_back(tech->skillId);
        }
    }
    // Raised last, so that listeners already find the new skills.
    OnTechDataUpdate.Raise();
}

void BattleSkills::OnRecvArmySkillRes(const ArmySkillRep::Data& reply)
{
    // Overwrites only the units and skills in the reply; the others keep their times.
    for (const auto& [instance, skills] : reply.armys)
        SetCooldowns(instance, skills->skilMap);
}

void BattleSkills::OnRecvUseSkillRes(const UserSkillRep::Data& reply)
{
    SetCooldowns(reply.instanceId, reply.skillMap);
    // Forced, because the orders stay the same and only their cooldowns have changed.
    BattleScene::Current().UpdateCommandsBar(true);
}

void BattleSkills::SetCooldowns(int32_t instance, const Map<int32_t, int64_t>& left)
{
    constexpr double Margin = 0.1; // a frame's time stands a little behind
    for (const auto& [skill, milliseconds] : left) {
        // Stores the moment of readiness, so nothing has to count down: 3000 ms left at 10000 is
        // kept as 13000, and the bar is updated after 3.1 seconds.
        _armySkillTimeLeftDic[instance][skill] = Clock::Elapsed() + milliseconds;
        // Only then some orders are offered again.
        After(static_cast<double>(milliseconds) / 1000 + Margin,
              [] { BattleScene::Current().UpdateCommandsBar(false); });
    }
}

// An unknown unit or skill counts as ready, and a time that has passed gives 0, never less. Only
// the id's instance is used, not its owner.
int64_t BattleSkills::GetSkillLeftTime(const MapObjId& id, int32_t skillId) const
{
    const auto unit = _armySkillTimeLeftDic.find(id.instance);
    if (unit == _armySkillTimeLeftDic.end()) return 0;
    const auto skill = unit->second.find(skillId);
    return skill == unit->second.end() ? 0 : std::max<int64_t>(skill->second - Clock::Elapsed(), 0);
}

bool BattleSkills::CheckIfSkillAvailable(const MapObjId& instance, int32_t skillId) const
{
    return GetSkillLeftTime(instance, skillId) == 0;
}

std::vector<const CommandType*> BattleSkills::GetSkillCmdsByWeaponType(int32_t weaponType) const
{
    std::vector<const CommandType*> commands;
    const auto skills = _armySkillsDic.find(weaponType);
    if (skills == _armySkillsDic.end()) return commands;
    for (const int32_t id : skills->second) {
        const SkillWeapon* skill = Config<TSkillWeapon>().Get(id);
        const CommandType* command = skill ? Config<TCommandType>().Get(skill->commandtype) : nullptr;
        // Different skills can lead to the same command. Comparing pointers is enough, as they
        // point to the table's own rows. Skills without a row or a command are left out.
        if (command && !std::ranges::count(commands, command)) commands.push_back(command);
    }
    return commands;
}
