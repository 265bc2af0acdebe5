#pragma once

#include <cstdint>

// The battlefield's fixed numbers. Lengths are in logic units.
namespace Common {

constexpr float BASICBLOCK_SIDELEN = 64; // a map is a square of such blocks
constexpr float PASS_GRID_SIZE = 8;      // squares that differ in who can pass
constexpr int32_t LOGIC_GRID_SIZE = 16;  // squares that are seen or not
constexpr int32_t DECOREGION_WIDTH_IN_BASICBLOCK = 8;

constexpr float SEA_HEIGHT = -3;
constexpr float ACTOR_Y_GROUND = 0, ACTOR_Y_AIR = 50, ACTOR_Y_NAVY = SEA_HEIGHT;
constexpr float ACTOR_TRUN_SPEED = 45;  // degrees a second
constexpr double ACTOR_CORPSE_TIME = 5; // seconds

// Army types, first and last. Where two ranges meet, the type between them belongs to both.
constexpr int32_t ACTOR_TROOP_START = 1, ACTOR_TROOP_END = 300;
constexpr int32_t ACTOR_TROOP_ARMY_START = 1, ACTOR_TROOP_ARMY_END = 100;
constexpr int32_t ACTOR_TROOP_AIR_START = 101, ACTOR_TROOP_AIR_END = 200;
constexpr int32_t ACTOR_TROOP_NAVY_START = 201, ACTOR_TROOP_NAVY_END = 300;
constexpr int32_t ACTOR_BUILD_START = 300, ACTOR_BUILD_END = 600;
constexpr int32_t ACTOR_BUILD_CB_START = 300, ACTOR_BUILD_CB_END = 400;
constexpr int32_t ACTOR_BUILD_SUB_START = 400, ACTOR_BUILD_SUB_END = 500;
constexpr int32_t FACILITIY_BUILD_START = 500, FACILITIY_BUILD_END = 600;

}
