#pragma once

#include <cstdint>
#include <string>

namespace qv {
struct ActivityTask;
}

// What the levels of an activity pass are reached with: ranks, or a number of anything.
namespace PassLevels {

// From where on a task's rewards are there.
int32_t GetTarget(const qv::ActivityTask& task);
// How a player reads a level that was reached in a task of this kind.
std::string ToText(const qv::ActivityTask& task, int32_t level);

}
