#pragma once

#include "client/ui/SkeinPanel.h"
#include "config/tables/Lists.h"
#include "toolkit/List.h"
#include "toolkit/Text.h"

// A rank, or several, with what they bring.
class PanelRewardItem : public SkeinPanel {
public:
    Ref<ui::Text> RankText;
    Ref<ui::List> GItemList;

    void SetData(std::string rank, std::vector<config::GoodsCount> goods);

protected:
    void UpdateView() override;

private:
    std::string rank;
    std::vector<config::GoodsCount> goods;
};
