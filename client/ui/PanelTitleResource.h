#pragma once

#include "client/ui/SkeinPanel.h"
#include "config/GoodType.h"
#include "toolkit/ProgressBar.h"
#include "toolkit/Text.h"

// What the player owns, at the top of large windows. In a battle also the resources of the selected city.
//     SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData({}, {GT_DIAMOND});
class PanelTitleResource : public SkeinPanel {
public:
    Ref<ui::Text> TiantiText, FoodText, FuelText, BulletText, AchievementPointsText;
    Ref<ui::Text> PeopleText, SteelText, RareText, RubberText, OilText;
    Ref<ui::Text> TicketText, MoneyText, GoldText, CrystalText;
    Ref<ui::ProgressBar> GCrystalBar;
    void OnStoreClick(ui::Event& event);

    // What only the window knows.
    struct Values {
        int32_t tianti = 0;
        int32_t food = 0;
        int32_t fuel = 0;
        int32_t bullet = 0;
        int32_t achievementPoints = 0;
    };
    // Shows these currencies alone: GT_MONEY, GT_DIAMOND and GT_CRYSTAL. Without any, those that its design shows.
    void SetData(const Values& values, std::vector<eGoodType> forceShow = {});
    void SetData() { SetData(Values{}); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowCity();
    void ShowForced();

    Values values;
    std::vector<eGoodType> _forceShow;
    std::vector<int> _sourceShowList; // pages of the design's controllers
};
