#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/Button.h"
#include "toolkit/List.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

// A gift pack that is on offer: what it brings, for how long, and for how much.
class PanelConditionGiftPageItem : public SkeinPanel {
public:
    Ref<ui::Text> GRebateLabel, GGiftNameLabel, GLeftTimeLabel, GPriceText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::List> GRewardList;
    Ref<ui::Button> GBuyBtn, GStoreBtn;
    void OnBuyClick(ui::Event& event);

    void SetData(Shared<ConditionGiftInfo> giftInfo);

protected:
    void UpdateView() override;

private:
    void ShowPrice();

    Shared<ConditionGiftInfo> _giftInfo;
};
