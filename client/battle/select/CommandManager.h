#pragma once

#include "client/battle/select/CommandConfig.h"
#include "client/battle/select/ICommand.h"
#include "client/battle/select/PickInfo.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

#include <map>
#include <string>
#include <vector>

// Finds out what the selection can do, shows it on the command bar, and runs the command that the player chooses.
class CommandManager : public Component {
public:
    static Ref<CommandManager> Instance() { return _instance; }

    // By the command table's ids. Several may share one.
    const std::map<int32_t, Ref<ICommand>>& Commands() const { return _commands; }
    // 0 when none runs.
    int32_t RunningCommandId() const { return _runningCommandId; }
    // Those of the selected objects that carry out the running command.
    std::vector<PickInfo> _CurrentExecutor;

    // From the command bar.
    void InvokeCmd(int32_t id);
    void StopCurrentCommand();
    // From the running command: it waits for the player, who can cancel it; it has done its work.
    void EnableCancel(const std::string& tip, const std::string& detail);
    void NotifyFinished(ICommand& command);
    // The running command opens a window: the bar stays as it is.
    bool isPopCommand = false;
    Event<> OnCommandConfirm;

    void UpdateCommandsBar(bool force);
    // For one object, and for its page in the window of internal affairs.
    CommandSet GetCommandsSortedByPickinfo(int32_t armyType, int32_t state) const;
    CommandSet GetInternalAffairsCommandsSorted(int32_t armyType, int32_t weaponType, int32_t state) const;

protected:
    void OnCreate() override;
    void Start() override;

private:
    static Ref<CommandManager> _instance;

    std::map<int32_t, Ref<ICommand>> _commands;
    int32_t _runningCommandId = 0;
};
