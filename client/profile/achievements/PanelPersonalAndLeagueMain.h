#pragma once

#include "client/profile/achievements/PanelAchievementsMain.h"

// The achievements of one kind: what can be claimed, then what is under way, then what is done.
class PanelPersonalAndLeagueMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Text> GProgressText;

    using TabType = PanelAchievementsMain::EAchievementTabType;
    void SetData(TabType tab);

protected:
    void UpdateView() override;

private:
    using States = std::vector<Shared<AchievementState>>;

    void OnList(const LobbyAchievementCategorizedRep::Data& reply);
    void Claim(int32_t achievementId);
    void OnClaimed(const LobbyAchievementReceiveRep::Data& reply);
    States InOrder() const;
    template <class Reply>
    CategorizedAchievementsSummary SummaryOf(const Reply& reply) const;

    TabType _tabType = PanelAchievementsMain::e_personalTab;
    Map<int32_t, Shared<AchievementState>> _states; // by achievement
    CategorizedAchievementsSummary _summary;
};
