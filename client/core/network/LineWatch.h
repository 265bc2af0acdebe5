#pragma once

#include "client/names.h"
#include "engine/object/Component.h"

// Whether the battle server can still be reached. Where anything moves it talks by itself; where nothing does, the
// client asks now and then for something that always has an answer, and the line is dead when this stays silent too. So
// also a player who only watches is told.
class LineWatch {
public:
    // Time passes for it as for its owner.
    LineWatch(Component& owner, std::function<void()> ask, std::function<void()> dead)
        : _owner(owner), _ask(std::move(ask)), _dead(std::move(dead))
    {
    }

    // There is a connection, or a message.
    void OnHeard();
    // There is another line, or none.
    void Forget() { _silence.Stop(); }

private:
    void Listen();

    Component& _owner;
    const std::function<void()> _ask, _dead;
    double _heardAt = 0;
    Timer _silence;
};
