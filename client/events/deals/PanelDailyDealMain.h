#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct ComboGiftbag;
}

// Gift bags that can be bought once a day: each by itself, or all together for less. Whoever has bought one pays for
// the others one by one until the next day, by the servers' calendar.
class PanelDailyDealMain : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GLeftTimeText, GDiscountText;
    Ref<ui::List> BuyItemList;
    Ref<ui::Button> GBuyBtn;
    void OnBuyClick(ui::Event& event);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void RequestBought();
    void ShowBundle();
    bool IsBought(int32_t combo) const;
    void Buy(const ComboGiftbag& combo);

    Map<int32_t, int64_t> _bought; // today, by row
};
