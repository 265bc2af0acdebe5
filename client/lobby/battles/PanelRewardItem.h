/*
 * Holds its own rank and goods, so the row can be drawn again without going back to the caller's
 * list.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/Lists.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// A rank, or several, with what they bring.
class PanelRewardItem : public SkeinPanel {
public:
    Ref<ui::Text> RankText;
    Ref<ui::List> GItemList;

    void SetData(std::string rank, std::vector<config::GoodsCount> goods);

protected:
    void UpdateView() override;

private:
    // One place or a span, such as "#1" or "4,10".
    std::string _rank;
    std::vector<config::GoodsCount> _goods;
};
