/*
 * Declares a row that keeps its level and its mark between SetData and UpdateView.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/ranking.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class PanelCadetRewardItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GNameText, GDescText;
    Ref<ui::List> GRewardList;

    void SetData(const DiplomaRankingList& level, bool isSelected);

protected:
    void UpdateView() override;

private:
    /* A copy, so the row doesn't depend on the caller's reference staying valid. */
    DiplomaRankingList diplomaConfig;
    bool _isSelected = false;
};
