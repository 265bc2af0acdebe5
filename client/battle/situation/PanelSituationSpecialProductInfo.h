#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// One kind of special city: how many the player has, and what each brings.
class PanelSituationSpecialProductInfo : public SkeinPanel {
public:
    Ref<ui::Loader> CityIcon;
    Ref<ui::Text> CityName, CityNum, CityProductNum;

    void SetData(const std::string& cityName, int32_t cityNum, const std::string& productNum,
                 const std::string& cityIcon);
};
