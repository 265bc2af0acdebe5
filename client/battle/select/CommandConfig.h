#pragma once

#include "client/names.h"

#include <cstdint>
#include <vector>

namespace qv {
struct CommandType;
}

// What an object or a selection can do.
struct CommandSet {
    std::vector<const CommandType*> _commands;
    // Runs by itself as long as the player has chosen nothing else. None for most.
    const CommandType* _autoRunCommand = nullptr;

    bool Contains(int32_t id) const;
    // Each command once.
    void Add(const CommandType* command);
};

// What the tables tell of commands.
class CommandConfig {
public:
    // Ids by an army type and its state, as MapObjState has it. None when there is no such type.
    static const std::vector<int32_t>* GetStateCommands(int32_t armyType, int32_t state);
    static bool HasMapObjCommands(int32_t armyType, int32_t state);
    static bool ContainsMapObjCommands(int32_t armyType, int32_t state, int32_t id);
    static CommandSet GetMapObjCommands(int32_t armyType, int32_t state);
    // What can be done with anything that stands on the map.
    static CommandSet GetCommonCommands();
};
