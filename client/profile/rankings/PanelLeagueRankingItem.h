#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

// An alliance in the ranking. A tap opens what is known of it.
class PanelLeagueRankingItem : public RankingItem {
public:
    Ref<ui::Text> GRankText, GGangNameText, GLeaderNameText, GMemberText, GScoreText;
    Ref<ui::Loader> GGangFlagLoader;
    Ref<ui::List> GScoreList; // its three stars
    void OnItemClick(ui::Event& event);

    void SetData(int32_t place, const Shared<GangRankListBean>& bean);

protected:
    void UpdateView() override;

private:
    int32_t _id = 0; // its place
    Shared<GangRankListBean> _rankBean;
};
