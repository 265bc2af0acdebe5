#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/GoodType.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

#include <optional>

// What the player owns, at the top of large windows. Those that show a battle's money also show the resources of the
// selected city.
//     SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)->SetData({}, {GT_DIAMOND});
class PanelTitleResource : public SkeinPanel {
public:
    Ref<ui::Text> TiantiText, FoodText, FuelText, BulletText, AchievementPointsText;
    Ref<ui::Text> PeopleText, SteelText, RareText, RubberText, OilText;
    Ref<ui::Text> TicketText, MoneyText, GoldText, CrystalText;
    Ref<ui::ProgressBar> GCrystalBar;
    void OnStoreClick(ui::Event& event);

    // What only the window knows. The bar shows what is given.
    struct Values {
        std::optional<int32_t> tianti{};
        std::optional<int32_t> food{};
        std::optional<int32_t> fuel{};
        std::optional<int32_t> bullet{};
        std::optional<int32_t> achievementPoints{};
    };
    // Shows these currencies alone: GT_MONEY, GT_DIAMOND and GT_CRYSTAL. Without any, what its design shows, with the
    // values and the selected city.
    void SetData(const Values& values, std::vector<eGoodType> forceShow = {});
    void SetData() { SetData(Values{}); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowCity();
    void ChooseParts();
    void TurnOn(const char* part, bool isWanted);

    Values _values;
    std::vector<eGoodType> _forceShow;
    std::vector<int> _sourceShowList; // pages of the design's controllers
};
