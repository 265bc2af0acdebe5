#pragma once

#include "client/ui/PanelAdvertisementGuide.h"

// Tells of a new season.
class PanelSeasonGuide : public PanelAdvertisementGuide {};
