#pragma once

#include "client/profile/seasons/PanelSeasonRewardItem.h"
#include "client/ui/SkeinPanel.h"
#include "protocol/messages/lobby/tournament.h"
#include "toolkit/Button.h"
#include "toolkit/List.h"
#include "toolkit/ProgressBar.h"

namespace qv {
struct Battlepass;
}

// A season's pass: a track of levels that season points reach, each with a reward for everybody and two for those who
// have bought them.
class PanelSeasonReward : public SkeinPanel {
public:
    Ref<ui::Loader> GShowIconLoader;
    Ref<ui::Text> GShowNameText, GLeftTimeText, GLevelText;
    Ref<ui::ProgressBar> GPointsProgressBar;
    Ref<ui::Button> GNormalBtn, GEpicBtn;
    Ref<ui::List> GRewardItemList;
    void OnGetPointsClick(ui::Event& event);
    void OnNormalBuyClick(ui::Event& event);
    void OnEpicBuyClick(ui::Event& event);

    // Leads to where season points are earned.
    void SetData(std::function<void()> toMissions);

    enum EBattlepassBuyState { e_free, e_normal, e_epic };

protected:
    void OnEnable() override;
    void UpdateView() override;

private:
    void Request();
    void ShowPass();
    void ShowLevel();
    void ShowPrices();
    void ShowRewards();
    PanelSeasonRewardItem::Progress ProgressAt(const BattlepassReward& reward) const;
    void Claim();
    void Buy(int32_t gemItem);

    const Battlepass* pass = nullptr; // that runs now
    SeasonRewardListRep::Data _serverData;
    std::vector<const BattlepassReward*> levels; // from the lowest
    int32_t level = 1;
    std::function<void()> _toMissions;
};
