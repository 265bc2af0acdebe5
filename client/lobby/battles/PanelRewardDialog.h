#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "config/tables/Lists.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// What a battle brings to each rank.
class PanelRewardDialog : public SkeinPanel {
public:
    Ref<ui::Text> TitleText;
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    struct Rank {
        std::string rank; // "#1", or the first and the last of several: "4,10"
        std::vector<config::GoodsCount> goods;
    };
    // With the key of the title.
    void SetData(const std::string& title, std::vector<Rank> ranks);

protected:
    void UpdateView() override;

private:
    std::string _title;
    std::vector<Rank> _ranks;
};
