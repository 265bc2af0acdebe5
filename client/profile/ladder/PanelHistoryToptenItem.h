/*
 * A ranking row that keeps its place and a shared record, so that UpdateView can draw it whenever
 * it is called.
 */
#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"

class PanelHistoryToptenItem : public RankingItem {
public:
    Ref<ui::Text> GRankText, GNameText, GGangNameText, GIntegralText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Label> GRankLabel, GRecordLabel;

    void SetData(int32_t place, const Shared<SeasonAchievementKing>& info);

protected:
    void UpdateView() override;

private:
    /* Counted from 1 once set; 0 until then. */
    int32_t _index = 0;
    Shared<SeasonAchievementKing> _info;
};
