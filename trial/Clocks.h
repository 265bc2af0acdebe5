#pragma once

#include <string_view>

// What goes out while nobody does anything, with the reason.
struct Clocked {
    std::string_view request, reason;
};
constexpr Clocked Clocks[] = {
    {"LobbySynPoolReq", "tells the lobby that the player is there, and what is new"},
    {"MapObjectsStateReq", "troops and buildings that are seen"},
};
