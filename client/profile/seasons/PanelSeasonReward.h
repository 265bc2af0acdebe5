#pragma once

#include "client/profile/seasons/SeasonPass.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/RichText.h"

namespace qv {
struct Battlepass;
}

// The track of a season's pass: what each level brings, what can be claimed, and the two tracks that are for sale.
class PanelSeasonReward : public SkeinPanel {
public:
    Ref<ui::Loader> GShowIconLoader;
    Ref<ui::Text> GShowNameText, GLeftTimeText;
    Ref<ui::RichText> GLevelText;
    Ref<ui::ProgressBar> GPointsProgressBar;
    Ref<ui::Button> GNormalBtn, GEpicBtn;
    Ref<ui::List> GRewardItemList;
    void OnGetPointsClick(ui::Event& event);
    void OnNormalBuyClick(ui::Event& event);
    void OnEpicBuyClick(ui::Event& event);

    // Leads to where season points are earned.
    void SetData(std::function<void()> toMissions);

protected:
    void Start() override;
    void OnEnable() override;
    void UpdateView() override;

private:
    void Request();
    void RequestPass();
    void ShowPass();
    void ShowPrices();
    void ShowRewards();
    void Claim();
    void Buy(int32_t gemItem);

    const Battlepass* _current = nullptr; // the pass that runs now
    SeasonPass _pass;
    std::function<void()> _toMissions;
};
