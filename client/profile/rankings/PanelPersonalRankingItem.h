/*
 * Extends the common player row by two texts.
 */
#pragma once

#include "client/profile/rankings/RoleRankingItem.h"

class PanelPersonalRankingItem : public RoleRankingItem {
public:
    Ref<ui::Text> GExpText, GScoreText;

    /* Opens the protected SetRole to RankingPage, which calls SetData on its items. */
    void SetData(int32_t place, const Shared<RoleRankListBean>& bean) { SetRole(place, bean); }

protected:
    void UpdateView() override;
};
