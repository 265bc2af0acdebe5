/*
 * Keeps a gift bag's row, whether it is bought, and what a click does.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct ComboGiftbag;
}

// A gift bag of the day.
class PanelDailyDealBuyItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GDiscountText;
    Ref<ui::List> GItemList;
    Ref<ui::Button> GBuyBtn;
    // SetData has to come before any click, as an empty std::function throws when called.
    void OnBuyClick(ui::Event&) { _buyCallback(); }

    void SetData(const ComboGiftbag& combo, bool isBuy, std::function<void()> buy);

protected:
    void UpdateView() override;

private:
    // Not owned: the row passed to SetData must outlive this panel's use of it.
    const ComboGiftbag* _comboGiftbagConfig = nullptr;
    bool _isBuy = false;
    std::function<void()> _buyCallback;
};
