/*
 * Fills one row of the list of special cities; the caller passes the output as a bare number,
 * because the plus sign is put before it here.
 */
#include "client/battle/situation/PanelSituationSpecialProductInfo.h"

#include "client/ui/panels/ShowIcon.h"

PANEL(PanelSituationSpecialProductInfo, nodes(CityIcon, CityName, CityNum, CityProductNum));

void PanelSituationSpecialProductInfo::SetData(const std::string& cityName, int32_t cityNum,
                                               const std::string& productNum, const std::string& cityIcon)
{
    CityName->SetText(cityName);
    CityNum->SetText(std::to_string(cityNum));
    CityProductNum->SetText("+" + productNum);
    ShowIcon(CityIcon, cityIcon, "局势图");
}
