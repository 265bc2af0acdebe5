#pragma once

#include "client/ui/goods/PanelTaskComplete.h"

// The same above a battle, which goes on below it and takes the taps beside it.
class PanelGoalReached : public PanelTaskComplete {};
