#pragma once

#include "client/names.h"
#include "engine/device/Preferences.h"
#include "engine/object/Event.h"

// Something on the map that the player can do without. The device remembers it.
class MapSwitch {
public:
    MapSwitch(const char* key, bool usual) : key(key), usual(usual) {}

    bool IsOn() const { return Preferences::GetInt(key, usual) == 1; }
    void Set(bool on)
    {
        if (on == IsOn()) return;
        Preferences::SetInt(key, on);
        OnChange.Raise();
    }
    Event<> OnChange;

private:
    const char* key;
    bool usual;
};
