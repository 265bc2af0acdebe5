#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Loader.h"

// A player in a season's ranking, with the rating that he has there.
class PanelSeasonRoleRankItem : public RankingItem {
public:
    Ref<ui::Text> Rank, GangName, RoleName, MedalName, Score;
    Ref<ui::Loader> Head, Medal;

    void SetData(const Shared<RoleRankListBean>& bean, int32_t position, int32_t season);

protected:
    void UpdateView() override;

private:
    void ShowRating();

    Shared<RoleRankListBean> _bean;
    int32_t _position = 0;
    int32_t _curSeasonId = 0;
};
