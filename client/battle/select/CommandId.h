#pragma once

#include <cstdint>

// Commands that the client knows by their numbers in the command table. For orders of units the servers use the same.
namespace CommandId {

constexpr int32_t None = 0;
// What units are told.
constexpr int32_t Move = 2, Enter = 3, DragPath = 6, AttackTo = 8, Hold = 9, Capture = 10;
constexpr int32_t Assault = 14, Follow = 15, Patrol = 18, Fly = 20, March = 22, AirDrop = 90;
// What is done with buildings.
constexpr int32_t TroopsInHouse = 4, CancelProcess = 5, UpgradeBuilding = 52, Repair = 54, Construct = 55;
constexpr int32_t GangMiracleCreate = 58, Manufacture = 60, FormTroop = 61, Trade = 62, MakeSupply = 64, Pacify = 65;
constexpr int32_t DestroyBuilding = 67, GangCityCreate = 68, MoveCapital = 75, RepairAll = 76, Rebuild = 85,
                  Assembly = 120;
// What engineers build on the map. A queue also tells of what is only planned.
constexpr int32_t ContinueConstruct = 101, ConstructFacility = 102, PlannedFacility = 104, ContinueUpgrade = 105;
constexpr int32_t FacilityBuildQueue = 117;
// What concerns other players.
constexpr int32_t CommanderDetail = 78, PrivateChat = 79, Mail = 80, Hostile = 81, AddFriend = 86;
constexpr int32_t GangApply = 87, GangInvite = 88, Diplomacy = 89, Expression = 113;

// Orders that can wait behind a unit's running one.
constexpr bool IsQueueable(int32_t command)
{
    return command == Move || command == Enter || command == AttackTo || command == Hold || command == Capture;
}

// The unit stays where it is then: nothing can come after it.
constexpr bool EndsQueue(int32_t command)
{
    return command == Hold || command == Enter;
}

}
