#pragma once

#include "client/battle/detail/RowInfo.h"

#include <utility>
#include <vector>

// What lies in a city or on a transport, by kind. Each kind has its title and its goods in the order in which they
// came.
class StockRows {
public:
    // By id, with the number as it is to be shown.
    explicit StockRows(const std::vector<std::pair<int32_t, std::string>>& goods);

    static bool IsArmament(int32_t goodsId);

    RowInfos Goods() const;
    RowInfos Arms() const;

private:
    enum Kind { Resources, Supply, LandArms, AirArms, ShipArms, Kinds };
    static Kind KindOf(int32_t goodsId);
    void Append(RowInfos& rows, Kind kind, const char* title) const;

    RowInfos _groups[Kinds];
};
