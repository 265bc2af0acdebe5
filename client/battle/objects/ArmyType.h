#pragma once

#include <cstdint>

// Army types that the code asks for by name; the tables know all others.
namespace ArmyType {

constexpr int32_t Carrier = 201, Transport = 208;
constexpr int32_t CityArea = 301, GangMiracleBuilding = 306, GangCityArea = 307;
constexpr int32_t Factory = 402, LandBase = 403, NavalBase = 404, AirBase = 405, SupplyFactory = 406;
constexpr int32_t GangFactory = 409, GangLandBase = 410, GangAirBase = 411;

constexpr bool IsBase(int32_t type)
{
    return (type >= LandBase && type <= AirBase) || type == GangLandBase || type == GangAirBase;
}
constexpr bool IsFactory(int32_t type)
{
    return type == Factory || type == SupplyFactory || type == GangFactory;
}

}
