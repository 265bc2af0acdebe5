/*
 * Reads what a building costs, which centre buildings permit it, and which class a facility
 * belongs to. Costs come from five pairs of columns, conditions from two parallel texts, classes
 * from a list of ids in each row.
 */
#include "config/tables/building.h"

#include <algorithm>

namespace qv {

std::vector<config::GoodsCount> BuildingCost::Goods() const
{
    std::vector<config::GoodsCount> goods;
    const config::GoodsCount pairs[] = {{resIdKey1, numValue1},
                                        {resIdKey2, numValue2},
                                        {resIdKey3, numValue3},
                                        {resIdKey4, numValue4},
                                        {resIdKey5, numValue5}};
    // An id of 0 marks an unused pair; when an id comes twice, the later count stands.
    for (const auto& [id, count] : pairs)
        if (id != 0) config::SetCount(goods, id, count);
    return goods;
}

// A condition with an empty side is none.
static bool Allows(const std::string& buildings, const std::string& levels, int32_t building, int32_t level)
{
    if (buildings.empty() || levels.empty()) return true;
    const std::vector<std::string> allowed = config::Split(buildings, '|');
    const std::vector<std::string> least = config::Split(levels, '|');
    if (allowed.size() != least.size()) return false;
    // Id and level belong together by position: "3|5" with "10|12" lets building 5 pass from level
    // 12. An unreadable level counts as INT32_MAX.
    for (size_t i = 0; i < allowed.size(); ++i)
        if (config::ReadInt(allowed[i]) == building && level >= config::ReadInt(least[i]).value_or(INT32_MAX))
            return true;
    return false;
}

bool BuildingCost::AllowsCentre(int32_t building, int32_t buildingLevel) const
{
    return Allows(centerBuildingIds(), centerBuildingLevels(), building, buildingLevel) &&
           Allows(premissBuildingIds(), premissBuildingLevels(), building, buildingLevel);
}

const FacilitiesClassifiedLabels* TFacilitiesClassifiedLabels::ClassOf(int32_t facility) const
{
    // The first matching row in table order wins, and the pointer leads into the table's own rows.
    const auto row = std::ranges::find_if(_data, [=](const FacilitiesClassifiedLabels& label) {
        return std::ranges::count(config::ReadInts(label.buildingId(), ';'), facility) > 0;
    });
    return row == _data.end() ? nullptr : &*row;
}

}
