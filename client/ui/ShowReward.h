#pragma once

#include "config/tables/Lists.h"
#include "toolkit/List.h"

// Refills a list with the goods of a reward, as tables have them. What no table knows is left out.
void ShowReward(const engine::Ref<ui::List>& list, const std::vector<config::GoodsCount>& reward);
