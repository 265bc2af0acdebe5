#pragma once

#include "protocol/codec/Map.h"
#include "standin/world/World.h"

namespace standin {

// By board: whether the role can flip a card there, or take a reward.
qvio::Map<int32_t, uint8_t> CardsToFlip(const World& world, Role& role);

}
