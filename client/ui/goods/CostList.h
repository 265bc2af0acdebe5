#pragma once

#include "client/names.h"
#include "client/ui/boxes/ConsumeData.h"

#include <cstdint>
#include <string>
#include <vector>

namespace qv {
struct BattlefieldGiftpackageInfo;
struct BuildingCost;
struct CityInfo;
struct LobbyGangBattlescoreLevel;
}

namespace GameUtils {

// For a cost dialog: the time, people, money and goods that a building takes, next to what the city has of them.
// Without a city there is nothing.
std::vector<ConsumeData> GetCostListByCost(const BuildingCost& cost, const CityInfo* city);
// The levels of a battlefield's gift package.
std::vector<const BattlefieldGiftpackageInfo*> GetBattlefieldGiftPackageInfoList(int32_t giftId);
// None for an alliance without results. `level` is the number of its stars, up to 3.
const LobbyGangBattlescoreLevel* GetScoreLevel(int32_t scoreLevel, int32_t& level);

}

class Global {
public:
    // The name of a GoodsType; empty for any other.
    static std::string GetGoodsTypeString(int32_t nGoodType);
};
