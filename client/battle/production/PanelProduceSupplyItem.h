#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/view_supply.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// Supplies that the factory makes: how much at once, in what time and for how much money. A tap orders them.
class PanelProduceSupplyItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText;
    Ref<ui::Loader> GIconLoader;
    Ref<ui::List> GConsumeList;
    Ref<ui::Button> GDescBtn;

    void SetData(const Shared<SupplyProductItem>& item, int32_t totalMoney, std::function<void()> click);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<SupplyProductItem> _itemData;
    int32_t _totalMoney = 0;
    std::function<void()> _clickCallback;
};
