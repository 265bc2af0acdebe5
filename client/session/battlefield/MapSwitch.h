#pragma once

#include "client/names.h"
#include "engine/device/Preferences.h"
#include "engine/object/Signal.h"

// Something on the map that the player can do without. The device remembers it.
class MapSwitch {
public:
    MapSwitch(const char* key, bool usual) : _key(key), _usual(usual) {}

    bool IsOn() const { return Preferences::GetInt(_key, _usual) == 1; }
    void Set(bool on)
    {
        if (on == IsOn()) return;
        Preferences::SetInt(_key, on);
        OnChange.Raise();
    }
    Signal<> OnChange;

private:
    const char* _key;
    bool _usual;
};

// Those that the settings offer. What they stand for is drawn in battles.
struct MapSwitches {
    static inline MapSwitch Nation{"ShowNation", true};
    static inline MapSwitch KeyPoint{"ShowKeyPoint", false};
    static inline MapSwitch ResGrow{"FEN5II_SHOW_RESGROW", true};
    static inline MapSwitch Expression{"ActorExpression", true}; // of other players' objects
    static inline MapSwitch GangMarking{"ShowGangMarking", true};
};
