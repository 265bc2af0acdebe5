#pragma once

#include "config/tables/Lists.h"
#include "engine/object/Ref.h"

#include <vector>

namespace ui {
class List;
}

// Goods with their counts, as icons in a list.
void ShowRewards(engine::Ref<ui::List> list, const std::vector<config::GoodsCount>& rewards);
