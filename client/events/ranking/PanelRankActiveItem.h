#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "config/tables/Lists.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

// A player in the ranking of an activity, with what the place earns.
class PanelRankActiveItem : public RankingItem {
public:
    Ref<ui::Text> GRankText, GRoleNameText, GGangNameText, Score;
    Ref<ui::Loader> GIconLoader, GAmoutIconLoader;
    Ref<ui::List> Rewards;

    // How the player's own is marked.
    enum class Prize { Ahead, Taken, Ready };
    void SetData(int32_t activityId, const RoleRankListBean& role, Prize prize);

    static std::vector<config::GoodsCount> RewardsOf(int32_t activityId, int32_t rank);

protected:
    void UpdateView() override;

private:
    void ShowScore();

    int32_t _activityId = 0;
    RoleRankListBean _data;
    Prize _prize = Prize::Ahead;
};
