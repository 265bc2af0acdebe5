#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"

// Who was first in a season, or a place that is still free.
class PanelHistoryTiantiRankItem : public RankingItem {
public:
    Ref<ui::Loader> GBadgeLoader, GIconLoader;
    Ref<ui::Text> GNameText, GTimeText;
    Ref<ui::Label> GRankLabel, GRecordLabel;

    void SetData(const Shared<SeasonAchievementKing>& info);

protected:
    void UpdateView() override;

private:
    Shared<SeasonAchievementKing> _info;
};
