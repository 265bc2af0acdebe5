#pragma once

#include "client/battle/select/CommandConfig.h"
#include "client/battle/select/ICommand.h"
#include "client/battle/select/PickInfo.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// Finds out what the selection can do, and runs the command that the player chooses.
class CommandManager : public Component {
public:
    static Ref<CommandManager> Instance() { return _instance; }

    // What the selection can do, in the order of the buttons.
    const std::vector<const CommandType*>& Offered() const { return _currentCommands._commands; }
    // Of those that are offered, or of how they stand.
    Signal<> OnCommandsChange;

    // By the command table's ids. Several may share one.
    const std::map<int32_t, Ref<ICommand>>& Commands() const { return _commands; }
    // 0 when none runs.
    int32_t RunningCommandId() const { return _runningCommandId; }
    bool IsRunning(const ICommand& command) const { return _runningCommand.Get() == &command; }
    // Those of the selected objects that carry out the running command.
    std::vector<PickInfo> _CurrentExecutor;

    // From the command bar.
    void InvokeCmd(int32_t id);
    void StopCurrentCommand();
    // From the running command: it has done its work.
    void NotifyFinished(ICommand& command);
    Signal<> OnCommandConfirm;

    // What the player is told while the running command waits for a tap on the map. None when it doesn't.
    struct Hint {
        std::string tip, detail;
    };
    const std::optional<Hint>& WaitingForTap() const { return _hint; }
    Signal<> OnWaitingForTap; // or no longer
    // From the running command.
    void EnableCancel(const std::string& tip, const std::string& detail);

    // Forced, the running command is stopped even when nothing has changed.
    void UpdateCommandsBar(bool force);
    // For one object, and for its page in the window of internal affairs.
    CommandSet GetCommandsSortedByPickinfo(int32_t armyType, int32_t state) const;
    CommandSet GetInternalAffairsCommandsSorted(const PickInfo& pick) const;

protected:
    void OnCreate() override;
    void Start() override;

private:
    void LoadCommands();
    CommandSet GetCurrentCommandsSorted() const;
    CommandSet CommandsOf(const PickInfo& pick) const;
    CommandSet SharedCommandsOf(const std::vector<PickInfo>& picks) const;
    void FilterAndSort(CommandSet& set) const;
    void HandleOnSelectionChange();
    void HandleOnSelectionStateChange() { UpdateCommandsBar(false); }
    void HandleOnActorDoubleTap(Actor& actor);
    void Forget(const std::vector<MapObjId>& fallen);
    void SetRunningCommand(int32_t id);
    void Run(int32_t id);
    void PlayAudioEffect(int32_t command) const;

    static Ref<CommandManager> _instance;

    std::map<int32_t, Ref<ICommand>> _commands;
    CommandSet _currentCommands;
    Ref<ICommand> _runningCommand;
    int32_t _runningCommandId = 0;
    // A command that the player has chosen keeps what is offered as it is.
    bool _monitingSelection = true;
    std::optional<Hint> _hint;
};
