#pragma once

#include "client/names.h"
#include "config/tables/Lists.h"

// What the nuclear city collects for its bomb.
namespace NuclearResources {

std::vector<config::GoodsCount> Needed();

// All goods together, as the city counts them: money weighs less.
int64_t Total();
int64_t Collected(const Map<int32_t, int64_t>& goods);

}
