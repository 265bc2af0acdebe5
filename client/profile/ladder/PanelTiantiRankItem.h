/*
 * A ranking row like PanelHistoryToptenItem, but for another record type, with one score and no
 * battle level.
 */
#pragma once

#include "client/profile/rankings/RankingItem.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"

class PanelTiantiRankItem : public RankingItem {
public:
    Ref<ui::Text> GRankText, GNameText, GGangNameText, GScoreText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Label> GRankLabel;

    void SetData(int32_t place, const Shared<RoleScoreIncreaseRankListBean>& info);

protected:
    void UpdateView() override;

private:
    /* Stays 0 until SetData brings the place. */
    int32_t _index = 0;
    Shared<RoleScoreIncreaseRankListBean> _info;
};
