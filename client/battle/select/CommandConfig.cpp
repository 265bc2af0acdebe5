/*
 * Turns the lists of command ids in the army tables into sets of command rows. The queries by army
 * type and state all go through GetStateCommands, and Find then looks up the row for an id. The
 * common commands come from a fixed list here instead.
 */
#include "client/battle/select/CommandConfig.h"

#include "client/battle/select/CommandId.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "config/tables/army.h"
#include "config/tables/skill.h"

#include <algorithm>

static constexpr int32_t CommonCommands[] = {
    CommandId::CommanderDetail, CommandId::PrivateChat, CommandId::Mail,       CommandId::Hostile,
    CommandId::AddFriend,       CommandId::GangApply,   CommandId::GangInvite, CommandId::Diplomacy,
    CommandId::TroopsInHouse,   CommandId::Capture,     CommandId::Expression, CommandId::Assembly};
// It begins without a button.
static constexpr const char* AutoRun = "CmdDragPath";

static const CommandType* Find(int32_t id)
{
    return Config<TCommandType>().Get(id);
}

bool CommandSet::Contains(int32_t id) const
{
    return std::ranges::find(_commands, id, &CommandType::id) != _commands.end();
}

void CommandSet::Add(const CommandType* command)
{
    // A null row is passed over, so callers can hand in the result of a lookup for an id that the
    // table lacks.
    if (command && !Contains(command->id)) _commands.push_back(command);
}

const std::vector<int32_t>* CommandConfig::GetStateCommands(int32_t armyType, int32_t state)
{
    const CombatArmyType* type = Config<TCombatArmyType>().armyTypeMap.Get(armyType);
    // Points into the table, so the caller must not free it. Null means an unknown army type,
    // while a known type without commands gives an empty list; the callers here treat both as
    // nothing to do.
    return type ? &type->Commands(state) : nullptr;
}

bool CommandConfig::HasMapObjCommands(int32_t armyType, int32_t state)
{
    const auto* ids = GetStateCommands(armyType, state);
    return ids && !ids->empty();
}

bool CommandConfig::ContainsMapObjCommands(int32_t armyType, int32_t state, int32_t id)
{
    const auto* ids = GetStateCommands(armyType, state);
    return ids && std::ranges::count(*ids, id) > 0;
}

CommandSet CommandConfig::GetMapObjCommands(int32_t armyType, int32_t state)
{
    CommandSet set;
    if (const auto* ids = GetStateCommands(armyType, state))
        for (const int32_t id : *ids) {
            const CommandType* command = Find(id);
            // Kept out of _commands, so it gets no button. If a state lists several of this kind,
            // the last one stays.
            if (command && command->script() == AutoRun)
                set._autoRunCommand = command;
            else
                set.Add(command);
        }
    return set;
}

CommandSet CommandConfig::GetCommonCommands()
{
    const bool hasDiplomacy = !GameUtils::IsHideCommandInBattle(GameUtils::HideInBattle::GangDiplomacy);
    CommandSet set;
    for (const int32_t id : CommonCommands)
        if (id != CommandId::Diplomacy || hasDiplomacy) set.Add(Find(id));
    return set;
}
