#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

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
