#pragma once

#include "client/lobby/achievements/PanelTiantiAchievementMain.h"

// The same page in the ladder's own window.
class PanelMMRAchievementsMain : public PanelTiantiAchievementMain {};
