#pragma once

#include "client/profile/results/PanelTiantiAchievementMain.h"

// The same page in the ladder's own window.
class PanelMMRAchievementsMain : public PanelTiantiAchievementMain {};
