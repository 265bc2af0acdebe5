#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Button.h"
#include "toolkit/List.h"
#include "toolkit/Text.h"

namespace qv {
struct ComboGiftbag;
}

// A gift bag of the day.
class PanelDailyDealBuyItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GDiscountText;
    Ref<ui::List> GItemList;
    Ref<ui::Button> GBuyBtn;
    void OnBuyClick(ui::Event&) { _buyCallback(); }

    void SetData(const ComboGiftbag& combo, bool isBuy, std::function<void()> buy);

protected:
    void UpdateView() override;

private:
    const ComboGiftbag* _comboGiftbagConfig = nullptr;
    bool _isBuy = false;
    std::function<void()> _buyCallback;
};
