/*
 * Turns the goods the nuclear city needs and those it has into single sums that can be compared,
 * and draws their ratio on a bar. Total and Collected both go through Weigh, so the two sums use
 * the same scale.
 */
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
    // With a factor of 1000, 250,000 money count as 250. A factor of 0 makes money count nothing
    // and avoids dividing by it.
    return factor == 0 ? 0 : count / factor;
}

int64_t NuclearResources::Total()
{
    int64_t total = 0;
    for (const auto& [goods, count] : Needed())
        total += Weigh(goods, count);
    return total;
}

void NuclearResources::Show(int64_t collected, const Ref<ui::ProgressBar>& bar, const Ref<ui::Node>& arrow)
{
    const auto now = static_cast<double>(collected), total = static_cast<double>(Total());
    bar->SetMax(total);
    bar->SetValue(now);
    const double share = total > 0 ? now / total : 0;
    arrow->SetVisible(share > 0.03 && share < 0.97);
    const float middle = bar->GetPlace().x + bar->GetWidth() * static_cast<float>(share);
    // The arrow is centred on the end of the filled part: a bar at 100 with width 400 and a share
    // of 0.5 gives 300, and an arrow 20 wide is placed at 290.
    arrow->SetPlace({middle - arrow->GetWidth() / 2, arrow->GetPlace().y});
}

int64_t NuclearResources::Collected(const Map<int32_t, int64_t>& goods)
{
    int64_t collected = 0;
    for (const auto& [id, count] : goods)
        collected += Weigh(id, count);
    return collected;
}
