#pragma once

#include "client/ui/PanelAdvertisementGuide.h"

// Tells of a new activity.
class PanelActivityGuide : public PanelAdvertisementGuide {};
