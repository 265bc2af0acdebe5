#pragma once

#include "client/names.h"
#include "toolkit/design/Format.h"

#include <string>

namespace qv {
struct AchievementState;
struct LobbyAchievementMetal;
}

// What windows tell of a medal.
namespace Medals {

// The title that it gives.
std::string Effect(const LobbyAchievementMetal& medal);
// How it is earned, a line a step. The state is that of its achievement; without one no step is marked as done or not.
ui::Marked Conditions(const LobbyAchievementMetal& medal, const AchievementState* state = nullptr);

}
