/*
 * Writes the level of a city into its text.
 */
#include "client/battle/view/PanelCenterCityLevel.h"

PANEL(PanelCenterCityLevel, nodes(GLevel));

void PanelCenterCityLevel::SetData(int32_t level)
{
    GLevel->SetText(std::to_string(level));
}
