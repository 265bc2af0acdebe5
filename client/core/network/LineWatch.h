#pragma once

#include "client/names.h"
#include "engine/object/Component.h"

// Whether the battle server can still be reached. Where anything moves it talks by itself; where nothing does, some
// orders have no answer either. So after a while of silence the client asks for something that always has one, and the
// line is dead when this stays silent too.
class LineWatch {
public:
    // Time passes for it as for its owner.
    LineWatch(Component& owner, std::function<void()> ask, std::function<void()> dead)
        : _owner(owner), _ask(std::move(ask)), _dead(std::move(dead))
    {
    }

    void OnSent();
    void OnHeard() { _silence.Stop(); }
    // There is another line, or none.
    void Forget() { _silence.Stop(); }

private:
    Component& _owner;
    const std::function<void()> _ask, _dead;
    Timer _silence; // since the first order that nothing has followed
};
