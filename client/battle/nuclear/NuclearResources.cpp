#include "client/battle/nuclear/NuclearResources.h"

#include "client/core/ConfigSets.h"
#include "config/GoodType.h"
#include "config/tables/settings.h"

std::vector<config::GoodsCount> NuclearResources::Needed()
{
    const std::string setting = Config<TClientConfig>().Text("eNuclearBombResources", "");
    return config::ReadGoods(setting, ',', '|');
}

static int64_t Weigh(int32_t goods, int64_t count)
{
    if (goods != GT_MONEY) return count;
    const int32_t factor = Config<TClientConfig>().Int("eMoneyFactor", 1);
    return factor == 0 ? 0 : count / factor;
}

int64_t NuclearResources::Total()
{
    int64_t total = 0;
    for (const auto& [goods, count] : Needed())
        total += Weigh(goods, count);
    return total;
}

int64_t NuclearResources::Collected(const Map<int32_t, int64_t>& goods)
{
    int64_t collected = 0;
    for (const auto& [id, count] : goods)
        collected += Weigh(id, count);
    return collected;
}
