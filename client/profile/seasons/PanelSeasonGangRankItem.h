#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

// An alliance in a season's ranking, with the medal for its results in battle.
class PanelSeasonGangRankItem : public RankingItem {
public:
    Ref<ui::Text> Rank, GangName, LeaderName, Score, MedalName;
    Ref<ui::Loader> Icon;
    Ref<ui::List> StartList; // its three stars

    void SetData(const Shared<GangRankListBean>& bean, int32_t position);

protected:
    void UpdateView() override;

private:
    Shared<GangRankListBean> _bean;
    int32_t _position = 0;
};
