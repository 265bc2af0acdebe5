/*
 * Declares a row that keeps a season's id and the role's result there for UpdateView to draw.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/ranklist.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A season, and what the role has reached there.
class PanelSeasonHistoryItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> NameText, SeasonNameText, RankText;

    void SetData(int32_t season, const Shared<RoleRankListBean>& bean);

protected:
    void UpdateView() override;

private:
    // Used to look up the season's name and, together with the bean's starId, the rating.
    int32_t _seasonId = 0;
    // Must be set before UpdateView runs, which reads it directly.
    Shared<RoleRankListBean> _bean;
};
