#pragma once

#include "client/names.h"
#include "config/tables/Lists.h"
#include "toolkit/widgets/ProgressBar.h"

// What the nuclear city collects for its bomb.
namespace NuclearResources {

std::vector<config::GoodsCount> Needed();

// All goods together, as the city counts them: money weighs less.
int64_t Total();
int64_t Collected(const Map<int32_t, int64_t>& goods);
// An arrow over the bar shows how far it is, but at its ends.
void Show(int64_t collected, const Ref<ui::ProgressBar>& bar, const Ref<ui::Node>& arrow);

}
