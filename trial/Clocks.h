#pragma once

#include <string_view>

// What goes out while nobody does anything, with the reason.
struct Clocked {
    std::string_view request, reason;
};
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
    {"BuildCityListReq", "a building is finished"},
    {"BuildListInfoReq", "the same"},
    {"BuildListReq", "a troop is formed"},
    {"StockInfoReq", "a troop is refilled"},
    {"SupplyArmyListReq", "the same"},
    {"SelectBattleTechTreesReq", "a technique is researched"},
    {"LogicFacilityBuildQueueReq", "engineers have begun or finished a facility"},
    {"FacilitiesListReq", "the same"},
    {"LobbyNewPushInfoReq", "the lobby's poll tells of a message"},
};
