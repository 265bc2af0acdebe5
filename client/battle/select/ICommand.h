#pragma once

#include <cstdint>

class Actor;

// Something that the selection can be told to do. CommandManager runs one at a time.
class ICommand {
public:
    virtual ~ICommand() = default;

    // The row of the command table for which it runs: several may share one class.
    int32_t CmdId = 0;

    // Whether the command bar offers it for the selection.
    virtual bool CanRun() = 0;
    virtual void Run() = 0;
    // It has finished, was cancelled, or another one takes its place.
    virtual void Stop() = 0;
    // For developers, by a double tap on a building: its work there, without a question. Most have none.
    virtual void RunAtOnce(Actor& /*building*/) {}
};
