#pragma once

#include "client/names.h"
#include "config/tables/Lists.h"
#include "protocol/messages/common/lobby.h"
#include "protocol/messages/lobby/pay.h"

// Gift bags with places for goods that the player chooses.
namespace CustomChoices {

// What can be chosen. The index counts; there is nothing at some of them: goods 0.
std::vector<config::GoodsCount> Of(const GemItemBean& bag);
// What the player has saved and can still have.
std::vector<CustomGoodsBean> SavedIn(const GemItemBean& bag);

}
