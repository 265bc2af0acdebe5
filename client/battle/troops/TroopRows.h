#pragma once

#include "client/battle/queues/PanelTroopsRowInfo.h"
#include "toolkit/widgets/List.h"

// A line with the icon of goods.
void AddGoodsRow(const Ref<ui::List>& list, int32_t goods, const PanelTroopsRowInfo::Values& values);

// What a troop takes: time, money, people, and the weapons that it is made of.
struct TroopCostRows {
    std::string time;
    PanelTroopsRowInfo::Values money, people, materials;
};
void ShowTroopCost(const Ref<ui::List>& list, const TroopCostRows& cost);
