#pragma once

#include "client/ui/goods/ShowInfo.h"
#include "config/tables/Lists.h"
#include "engine/object/Ref.h"

#include <vector>

namespace ui {
class List;
}

// What there is to get, as icons in a list.
void ShowRewards(engine::Ref<ui::List> list, const std::vector<ShowInfo>& rewards);
void ShowRewards(engine::Ref<ui::List> list, const std::vector<config::GoodsCount>& rewards);

// Goods with their counts, from a row or from a server's map: also for UIManager::ShowGoodsResultShowDialog.
template <class Goods>
std::vector<ShowInfo> ToRewards(const Goods& goods)
{
    std::vector<ShowInfo> rewards;
    for (const auto& [id, count] : goods)
        rewards.push_back({.id = id, .num = count});
    return rewards;
}
