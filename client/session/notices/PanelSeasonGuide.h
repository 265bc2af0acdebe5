#pragma once

#include "client/session/notices/PanelAdvertisementGuide.h"

// Tells of a new season.
class PanelSeasonGuide : public PanelAdvertisementGuide {};
