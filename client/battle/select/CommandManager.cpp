/*
 * Works out what the selected objects can be told, and keeps at most one command running.
 * LoadCommands makes a handler for the rows of the command table, by id. A new selection goes
 * through UpdateCommandsBar, which builds the set, tells listeners if it differs and starts the
 * automatic command, if there is one. InvokeCmd gathers the units that can obey and starts the
 * chosen command, which ends through NotifyFinished, or through Forget when its units are gone.
 * While a chosen command runs, _monitingSelection is false and the offered set stands still.
 */
#include "client/battle/select/CommandManager.h"

#include "client/battle/map/TerrainDatabase.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/session/battlefield/BattleSkills.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/cheats/Cheater.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/AudioManager.h"
#include "config/tables/army.h"
#include "config/tables/skill.h"
#include "config/tables/territory.h"
#include "engine/Log.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

namespace {

using namespace CommandId;

// Those of which the makers want to know where they are given.
constexpr int32_t ReportedCommands[] = {Move,    Enter,  DragPath, AttackTo, Hold,  Capture,
                                        Assault, Follow, Patrol,   Fly,      March, AirDrop};

bool IsAlwaysShown(int32_t command)
{
    // Exempt from two filters: it stays when other army types in the selection lack it, and when
    // its handler says that it can't run.
    return command == AttackTo;
}

std::vector<const CommandType*> SkillsOf(int32_t weaponType)
{
    const auto skills = BattleSkills::Instance();
    return skills && weaponType > 0 ? skills->GetSkillCmdsByWeaponType(weaponType) : std::vector<const CommandType*>();
}

// As it is now, when it is in view.
PickInfo Refreshed(const PickInfo& pick)
{
    const auto actors = ActorManager::Instance();
    const auto actor = actors ? actors->TryGetActor(pick._id) : nullptr;
    return actor ? PickInfo::Of(*actor) : pick;
}

// The player may give it commands.
bool UnderControl(const PickInfo& pick)
{
    // A gang mate's buildings count as well, but not the mate's units.
    const bool isOwn = ActorKind::IsMyId(pick._id.owner) ||
                       (ActorKind::IsMyGangId(pick._id.owner) && ActorKind::IsBuildingTp(pick._armyType));
    return pick.IsObject() && isOwn && CommandConfig::HasMapObjCommands(pick._armyType, pick._state);
}

// Some territories forbid what cities elsewhere can do.
bool IsForbidden(int32_t command, const MapDataEditor& territory)
{
    // The first is ruled out wherever a territory has rules at all, the others only where its own
    // field is 1.
    return command == GangMiracleCreate || (command == UpgradeBuilding && territory.upgradeType == 1) ||
           (command == Construct && territory.createType == 1) ||
           (command == DestroyBuilding && territory.destroyType == 1);
}

const MapDataEditor* RulesFor(const PickInfo& pick)
{
    const auto* type = Config<TCombatArmyType>().armyTypeMap.Get(pick._armyType);
    // Facilities of this group are bound by no territory: null makes the callers skip the check.
    return type && type->group == GameUtils::BattleFacilityGroupID ? nullptr : GameUtils::GetMapData(pick.LogicPos2D());
}

CommandSet CommandsOfPlan(const PickInfo& pick)
{
    static constexpr int32_t Own[] = {CancelProcess, ConstructFacility},
                             Others[] = {CommanderDetail, PrivateChat, Mail, AddFriend};
    CommandSet set;
    if (!pick._plan) return set;
    for (const int32_t id : ActorKind::IsMyId(pick._plan->_roleId) ? std::span<const int32_t>(Own) : Others)
        set.Add(Config<TCommandType>().Get(id));
    return set;
}

bool AreEqual(const CommandSet& a, const CommandSet& b)
{
    // Rows are compared as pointers and in order, so the same commands sorted otherwise count as a
    // change. Of the automatic command only its presence matters.
    return !a._autoRunCommand == !b._autoRunCommand && a._commands == b._commands;
}

}

Ref<CommandManager> CommandManager::_instance;

void CommandManager::OnCreate()
{
    _instance = this;
}

void CommandManager::Start()
{
    LoadCommands();
    Selector::Instance()->OnSelectionChange.Add(this, &CommandManager::HandleOnSelectionChange);
    Selector::Instance()->OnSelectionStateChange.Add(this, &CommandManager::HandleOnSelectionStateChange);
    if (const auto actors = ActorManager::Instance()) actors->OnGone.Add(this, &CommandManager::Forget);
    // Read once: switching it later has no effect until Start runs again.
    if (Cheater::GetValue(Cheater::KEY_DoubleTapUpgrade))
        Selector::Instance()->OnActorDoubleTap.Add(this, &CommandManager::HandleOnActorDoubleTap);
}

void CommandManager::LoadCommands()
{
    const Ref<Object> home = Object::Make("cmd", &Owner());
    for (const CommandType& row : Config<TCommandType>()._data) {
        // The table comes from a server: it can't call up any other class.
        const std::string script = row.script();
        const Ref<ICommand> command = script.starts_with("Cmd") ? home->Add(script).As<ICommand>() : Ref<ICommand>();
        // A row without a handler is logged and left out. CommandsOf then doesn't offer it as an
        // object's own command, and SetRunningCommand refuses its id.
        if (command)
            _commands[row.id] = command;
        else
            Log::Once(LogLevel::Warning, script + ": command not found! id " + std::to_string(row.id));
    }
}

// --- What the selection can do

CommandSet CommandManager::GetCurrentCommandsSorted() const
{
    const std::vector<PickInfo>& picks = Selector::Instance()->Selections();
    // A plan returns early: its short list is neither filtered nor sorted and keeps the order in
    // which it is written.
    if (picks.size() == 1 && picks.front().IsPlan()) return CommandsOfPlan(picks.front());
    // An empty selection takes the second way too and gets an empty set.
    CommandSet set = picks.size() == 1 ? CommandsOf(Refreshed(picks.front())) : SharedCommandsOf(picks);
    if (GameUtils::IsHideCommandInBattle(GameUtils::HideInBattle::GangCity))
        std::erase_if(set._commands, [](auto* row) { return row->id == GangCityCreate; });
    FilterAndSort(set);
    return set;
}

CommandSet CommandManager::CommandsOf(const PickInfo& pick) const
{
    CommandSet set = CommandConfig::GetCommonCommands();
    if (UnderControl(pick)) {
        const CommandSet own = CommandConfig::GetMapObjCommands(pick._armyType, pick._state);
        const MapDataEditor* territory = RulesFor(pick);
        for (const CommandType* command : own._commands)
            if (_commands.contains(command->id) && !(territory && IsForbidden(command->id, *territory)))
                set.Add(command);
        set._autoRunCommand = own._autoRunCommand;
    }
    // Stricter than UnderControl: a gang mate's building may offer its commands, but not its
    // weapon's skills.
    if (ActorKind::IsMyId(pick._id.owner))
        for (const CommandType* skill : SkillsOf(pick._weaponType))
            set.Add(skill);
    return set;
}

// What all army types of a group have in common; objects of one army type may differ.
CommandSet CommandManager::SharedCommandsOf(const std::vector<PickInfo>& picks) const
{
    // A vector keeps the types in the order of selection, so among sets of equal size the first
    // one picked is the base below. A type without any multiSel command never gets in and so
    // doesn't narrow what the others share.
    std::vector<std::pair<int32_t, CommandSet>> byType;
    for (const PickInfo& each : picks) {
        const PickInfo pick = Refreshed(each);
        if (!UnderControl(pick)) continue;
        for (const CommandType* command : CommandConfig::GetMapObjCommands(pick._armyType, pick._state)._commands) {
            if (!command->multiSel) continue;
            auto type = std::ranges::find(byType, pick._armyType, &std::pair<int32_t, CommandSet>::first);
            if (type == byType.end()) type = byType.insert(byType.end(), {pick._armyType, {}});
            type->second.Add(command);
        }
    }
    if (byType.empty()) return {};
    CommandSet shared =
        std::ranges::max_element(byType, {}, [](const auto& type) { return type.second._commands.size(); })->second;
    // Starting from the largest set, what some other type lacks falls out. With Move, AttackTo and
    // Patrol for one type and Move and Hold for another, the first is the base: Patrol goes, Move
    // is shared, AttackTo stays as the exception. No automatic command is ever set here.
    std::erase_if(shared._commands, [&](const CommandType* command) {
        return !IsAlwaysShown(command->id) &&
               !std::ranges::all_of(byType, [&](const auto& type) { return type.second.Contains(command->id); });
    });
    // Added after the comparison, so a skill needn't be common to all types.
    if (const auto skills = BattleSkills::Instance())
        for (const CommandType* skill : skills->GetSkillCmdsBySelectionsId(picks))
            shared.Add(skill);
    return shared;
}

void CommandManager::FilterAndSort(CommandSet& set) const
{
    std::erase_if(set._commands, [this](const CommandType* row) {
        const auto command = _commands.find(row->id);
        // Only a command with a handler can be asked; rows without one stay in the set.
        return command != _commands.end() && !IsAlwaysShown(row->id) && !command->second->CanRun();
    });
    // Stable, so rows of equal order stay as they were added: common ones first, then the object's
    // own, then skills.
    std::ranges::stable_sort(set._commands, {}, &CommandType::order);
}

CommandSet CommandManager::GetCommandsSortedByPickinfo(int32_t armyType, int32_t state) const
{
    // With only a type and a state there is no position and no weapon, so neither territory rules
    // nor skills come in.
    CommandSet set = CommandConfig::GetCommonCommands();
    const CommandSet own = CommandConfig::GetMapObjCommands(armyType, state);
    for (const CommandType* command : own._commands)
        set.Add(command);
    set._autoRunCommand = own._autoRunCommand;
    FilterAndSort(set);
    return set;
}

CommandSet CommandManager::GetInternalAffairsCommandsSorted(const PickInfo& pick) const
{
    CommandSet set = CommandConfig::GetCommonCommands();
    // Unlike CommandsOf, this doesn't ask whether the player controls the object, and it sets no
    // automatic command.
    for (const CommandType* command : CommandConfig::GetMapObjCommands(pick._armyType, pick._state)._commands)
        if (command->id != Construct && _commands.contains(command->id)) set.Add(command);
    for (const CommandType* skill : SkillsOf(pick._weaponType))
        if (skill->id != Construct) set.Add(skill);
    if (const MapDataEditor* territory = RulesFor(pick))
        std::erase_if(set._commands, [&](const CommandType* command) { return IsForbidden(command->id, *territory); });
    FilterAndSort(set);
    return set;
}

// --- What is offered

void CommandManager::HandleOnSelectionChange()
{
    UpdateCommandsBar(false);
    if (Selector::Instance()->ChangedBy() != SelectedBy::Server) PlayAudioEffect(AudioEffectCmd::CMD_SELECT);
}

void CommandManager::UpdateCommandsBar(bool force)
{
    // Changes during a chosen command are not lost: StopCurrentCommand builds the set again.
    if (!_monitingSelection) return;
    CommandSet set = GetCurrentCommandsSorted();
    if (!force && AreEqual(set, _currentCommands)) return;
    // Must be stored before the two calls below: SetRunningCommand takes the automatic command
    // from it.
    _currentCommands = std::move(set);
    OnCommandsChange.Raise();
    SetRunningCommand(None);
}

// --- The running command

void CommandManager::InvokeCmd(int32_t id)
{
    Monitor::SendSelectionStatsOnCommandClick(id);
    _CurrentExecutor.clear();
    for (const PickInfo& pick : Selector::Instance()->Selections()) {
        if (!UnderControl(pick)) continue;
        const PickInfo now = Refreshed(pick);
        const auto skills = SkillsOf(pick._weaponType);
        // In a mixed selection only those join that know the command in their present state or as
        // a skill of their weapon; the rest are left alone.
        if (CommandConfig::ContainsMapObjCommands(now._armyType, now._state, id) ||
            std::ranges::find(skills, id, &CommandType::id) != skills.end())
            _CurrentExecutor.push_back(pick);
    }
    SetRunningCommand(id);
}

// The others carry the command out. It ends with the last of them.
void CommandManager::Forget(const std::vector<MapObjId>& fallen)
{
    const auto count =
        std::erase_if(_CurrentExecutor, [&](const PickInfo& unit) { return std::ranges::count(fallen, unit._id) > 0; });
    // The count matters: a command that began without executors isn't stopped by the loss of some
    // other unit. An automatic command isn't stopped here either, since _monitingSelection is true
    // while it runs.
    if (count > 0 && _CurrentExecutor.empty() && !_monitingSelection) StopCurrentCommand();
}

void CommandManager::HandleOnActorDoubleTap(Actor& actor)
{
    if (!actor.IsBuilding()) return;
    // Loops over a copy, because RunAtOnce may lead to a new _currentCommands while the loop is
    // still going.
    for (const CommandType* row : std::vector(_currentCommands._commands))
        if (const auto command = _commands.find(row->id); command != _commands.end()) command->second->RunAtOnce(actor);
}

void CommandManager::SetRunningCommand(int32_t id)
{
    // The member is emptied before Stop is called, so whatever Stop sets off no longer finds the
    // old command there.
    if (const auto stopped = std::exchange(_runningCommand, {})) stopped->Stop();
    if (std::exchange(_hint, std::nullopt)) OnWaitingForTap.Raise();
    _runningCommandId = None;
    if (id != None && !_commands.contains(id)) {
        Log::Warning("There is no command {}", id);
        id = None;
    }
    // Stays true under an automatic command, so a new selection can still replace it; only a
    // chosen one holds the set.
    _monitingSelection = id == None;
    if (id != None)
        Run(id);
    else if (_currentCommands._autoRunCommand && _commands.contains(_currentCommands._autoRunCommand->id))
        Run(_currentCommands._autoRunCommand->id);
}

void CommandManager::Run(int32_t id)
{
    _runningCommandId = id;
    // Callers have checked the id: the brackets would add an empty entry for an unknown one. Id
    // and handler are set before Run, as NotifyFinished needs them if the command finishes at
    // once.
    _runningCommand = _commands[id];
    _runningCommand->CmdId = id;
    _runningCommand->Run();
}

void CommandManager::EnableCancel(const std::string& tip, const std::string& detail)
{
    _hint = Hint{tip, detail};
    OnWaitingForTap.Raise();
}

void CommandManager::StopCurrentCommand()
{
    // Has to come first, or UpdateCommandsBar would return at once. The call is forced because an
    // unchanged set would otherwise leave the old command running.
    _monitingSelection = true;
    UpdateCommandsBar(true); // the selection may have changed meanwhile
}

void CommandManager::NotifyFinished(ICommand& command)
{
    // A late notice from a command that has been replaced must not end its successor.
    if (!IsRunning(command)) return;
    if (std::ranges::count(ReportedCommands, _runningCommandId))
        Monitor::SendSelectionStatsOnCommandComfirmed(_runningCommandId);
    // The report and the sound need _runningCommandId, which StopCurrentCommand resets. Listeners
    // to OnCommandConfirm are told last, when the set has been rebuilt.
    PlayAudioEffect(_runningCommandId);
    StopCurrentCommand();
    OnCommandConfirm.Raise();
}

// By the first of the selected objects that the player commands.
void CommandManager::PlayAudioEffect(int32_t command) const
{
    const auto& picks = Selector::Instance()->Selections();
    const auto first = std::ranges::find_if(picks, UnderControl);
    if (first == picks.end()) return;
    const int32_t type = first->_armyType;
    // A missing row or clip only leaves the command silent, with one warning for each different
    // message.
    const AudioEffectCmd* sounds = Config<TAudioEffectCmdWrap>().Get(type);
    const std::string clip = sounds ? sounds->Clip(command) : "";
    if (!sounds)
        Log::Once(LogLevel::Warning, fmt::format("can't find AudioEffectCmd by armyType:{}", type));
    else if (clip.empty())
        Log::Once(LogLevel::Warning, fmt::format("can't find audio ,armyType:{},id:{}", type, command));
    else
        AudioManager::Instance()->PlayEffect(clip);
}
