#pragma once

#include "client/session/notices/PanelAdvertisementGuide.h"

// Tells of a new activity.
class PanelActivityGuide : public PanelAdvertisementGuide {};
