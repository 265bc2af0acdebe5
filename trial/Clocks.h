/*
 * Pairs the names of requests that go out without any input with the reason for each, as a table
 * fixed at compile time.
 */
#pragma once

#include <string_view>

// What goes out while nobody does anything, with the reason.
struct Clocked {
    // Views, not copies: they have to point at text that lasts, such as the literals below.
    std::string_view request, reason;
};
// Being constexpr, the table can stand in a header that several sources include. A reason such as
// "the same" refers to the row above, so keep those rows together when adding one.
constexpr Clocked Clocks[] = {
    {"LobbySynPoolReq", "tells the lobby that the player is there, and what is new"},
    {"RoleDoingBattlecopyListReq", "whether a place in a battle, once taken, leads into it"},
    {"ServiceBansReq", "who may not be heard in the chat"},
    {"MapObjectsStateReq", "troops and buildings that are seen"},
    {"DeclareWinInfoReq", "how a vote has ended, once its time has passed"},
    {"ChangeViewSet", "what is in view, once a flight over the map has ended"},
    {"ShortcutInfoReq", "what is selected, once news tell how the player stands"},
    {"CLMapObjInfoReq", "the same in detail, also when a building's work changes"},
    {"LogicBuildingStateShownReq", "what buildings work on, once news tell of a change"},
    {"LogicSynMissionDataReq", "the missions, once news tell that one is reached"},
    {"BuildCityListReq", "the buildings, as each of several is finished"},
    {"BuildListInfoReq", "the same"},
    {"StockInfoReq", "the troops of a camp, as each of several is refilled"},
    {"SupplyArmyListReq", "the same"},
    {"LogicFacilityBuildQueueReq", "what engineers do, as they begin and finish a facility"},
};
