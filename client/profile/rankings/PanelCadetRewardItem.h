#pragma once

#include "client/ui/SkeinPanel.h"
#include "config/tables/ranking.h"
#include "toolkit/List.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

class PanelCadetRewardItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GNameText, GDescText;
    Ref<ui::List> GRewardList;

    void SetData(const DiplomaRankingList& level, bool isSelected);

protected:
    void UpdateView() override;

private:
    DiplomaRankingList diplomaConfig;
    bool _isSelected = false;
};
