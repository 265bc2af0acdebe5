/*
 * Checks a list of costs and shows it as list entries. Both rest on ConsumeData::IsLacking, here
 * directly and in the entries for their colour, so the verdict and the red numbers agree.
 */
#include "client/ui/goods/Costs.h"

#include "client/ui/goods/PanelConsumeItem.h"
#include "client/ui/panels/SkeinTools.h"

#include <algorithm>

bool IsEnough(const std::vector<ConsumeData>& costs)
{
    // An empty list is enough, as nothing in it is lacking.
    return std::ranges::none_of(costs, &ConsumeData::IsLacking);
}

void ShowCosts(const Ref<ui::List>& list, const std::vector<ConsumeData>& costs)
{
    SkeinTools::SetGListData<PanelConsumeItem>(
        list, costs, [](PanelConsumeItem& item, const ConsumeData& cost, int32_t) { item.SetData(cost); });
}
