#pragma once

#include "client/profile/PanelTiantiAchievementMain.h"

// The same page in the ladder's own window.
class PanelMMRAchievementsMain : public PanelTiantiAchievementMain {};
