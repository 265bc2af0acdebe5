/*
 * Sends a skill request for each executor that can use the skill now and plays the skill's effect
 * where the unit stands. SkillOrder::Run holds the whole sequence. Subclasses supply the skill
 * through GetSkill, be it a template argument, a value from the running command's row or one found
 * in OnCreate, and may replace the effect through PlaySuccEffect. The effect follows the sending
 * directly and does not wait for a reply. The order then finishes, even when no unit could act.
 */
#include "client/battle/commands/Order.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/battlefield/BattleSkills.h"
#include "config/tables/skill.h"
#include "config/tables/tech.h"
#include "engine/assets/Prefab.h"
#include "engine/model/ParticleSystem.h"
#include "protocol/messages/ls/battletechtrees.h"

#include <algorithm>

// Orders that let each selected unit use a skill, which a researched technology has given to its kind. One that still
// recovers is left out.
class SkillOrder : public Order {
public:
    void Run() override
    {
        // Read once before the loop, so that all units are checked and sent with the same skill,
        // even where GetSkill looks at the running command.
        const int32_t skill = GetSkill();
        for (const PickInfo& unit : Executors()) {
            if (!BattleSkills::Instance()->CheckIfSkillAvailable(unit._id, skill)) continue;
            Send<UserSkillReq>({.skillId = skill, .instanceId = unit._id.instance});
            PlaySuccEffect(unit._id, skill);
        }
        Finish();
    }

protected:
    virtual int32_t GetSkill() const = 0;
    virtual void PlaySuccEffect(const MapObjId& id, int32_t skill) const { Play("zhengce", id, skill); }

    // None without an effect or out of sight.
    static Ref<Object> Play(const char* bundle, const MapObjId& id, int32_t skill)
    {
        const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(id);
        const SkillWeapon* row = Config<TSkillWeapon>().Get(skill);
        if (!actor || !row || row->effect().empty()) return {};
        const auto effect = ResourceLoader::LoadFromKernelBundle<Prefab>(bundle, row->effect() + ".prefab");
        if (!effect) return {};
        const Ref<Object> made = effect->Make();
        // Set once to where the actor is now; nothing here makes the effect follow a moving unit.
        made->SetPosition(actor->Owner().Position());
        return made;
    }
    // On the ground, as large as the skill reaches.
    static void PlayAround(const MapObjId& id, int32_t skill)
    {
        // The skill radius at which the effect keeps scale 1. A radius of 225 gives scale 2, one
        // of 45 gives 0.4.
        constexpr float RadiusOfEffect = 112.5f;
        const Ref<Object> effect = Play("Effect", id, skill);
        if (!effect) return;
        Vector3 place = effect->Position();
        // Only the height changes: x and z stay those of the unit, whatever height it has itself.
        place.y = 1;
        effect->SetPosition(place);
        // The row needs no check of its own: Play returns an effect only after it has found the
        // row for this same skill.
        const auto reach = static_cast<float>(Config<TSkillWeapon>().Get(skill)->radius);
        for (const auto& particles : effect->GetAllBelow<ParticleSystem>())
            particles->Owner().SetLocalScale(Vector3(reach / RadiusOfEffect));
    }
};

// Fixes the skill at compile time, so an order of this sort needs just a number and a type of its
// own to register. CmdSalvo, for one, sends skill 6 and inherits all the rest.
template <int32_t Skill>
class FixedSkillOrder : public SkillOrder {
protected:
    int32_t GetSkill() const override { return Skill; }
};

class CmdRepel : public FixedSkillOrder<1> {};
COMPONENT(CmdRepel);
class CmdBombsAway : public FixedSkillOrder<3> {};
COMPONENT(CmdBombsAway);
class CmdHotPursuit : public FixedSkillOrder<4> {};
COMPONENT(CmdHotPursuit);
class CmdSweepingAttack : public FixedSkillOrder<5> {};
COMPONENT(CmdSweepingAttack);
class CmdSalvo : public FixedSkillOrder<6> {};
COMPONENT(CmdSalvo);
class CmdChaff : public FixedSkillOrder<7> {};
COMPONENT(CmdChaff);
class CmdOblique : public FixedSkillOrder<14> {};
COMPONENT(CmdOblique);

class CmdSonarDetection : public FixedSkillOrder<10> {
public:
    // Depends on the session alone; the selection is not looked at.
    bool CanRun() override { return !Session::IsTeachBattle; }

protected:
    void PlaySuccEffect(const MapObjId& id, int32_t skill) const override { PlayAround(id, skill); }
};
COMPONENT(CmdSonarDetection);

// For several rows of the command table, each with a skill of its own.
class CmdDecimate : public SkillOrder {
protected:
    int32_t GetSkill() const override
    {
        const int32_t command = CommandManager::Instance()->RunningCommandId();
        const CommandType* row = Config<TCommandType>().Get(command);
        // A running command without a row gives skill 0, and Run still puts that to
        // CheckIfSkillAvailable for each unit.
        return row ? row->skillweapon : 0;
    }
};
COMPONENT(CmdDecimate);

// The bombs themselves are seen.
class CmdNapalm : public CmdDecimate {
protected:
    // Only the effect is left out; Run sends the request as for other skills.
    void PlaySuccEffect(const MapObjId&, int32_t) const override {}
};
COMPONENT(CmdNapalm);

// Leads the units around: only some kinds can.
class CmdCommand : public SkillOrder {
public:
    bool CanRun() override
    {
        // One fitting unit in the selection is enough to offer the order.
        return std::ranges::any_of(Selector::Instance()->Selections(), [this](const PickInfo& unit) {
            return _weaponTypes.find(std::to_string(unit._weaponType)) != std::string::npos;
        });
    }

protected:
    void OnCreate() override
    {
        const auto& commands = Config<TCommandType>()._data;
        // The first row with this script sets the skill. If there is none, the default of _skillID
        // stays, and the search for technologies below goes by that.
        const auto own = std::ranges::find(commands, "CmdCommand", [](const CommandType& row) { return row.script(); });
        if (own != commands.end()) _skillID = own->skillweapon;
        // The loop runs to the end, so of several rows with this skill the last one's list stays.
        // If no row has it, the list remains empty and CanRun refuses.
        for (const BattleTechTreesLevel& tech : Config<TBattleTechTreesLevel>()._data)
            if (tech.skillId == _skillID) _weaponTypes = tech._weaponType;
    }

    int32_t GetSkill() const override { return _skillID; }
    void PlaySuccEffect(const MapObjId& id, int32_t skill) const override { PlayAround(id, skill); }

private:
    int32_t _skillID = 12;
    std::string _weaponTypes;
};
COMPONENT(CmdCommand);
