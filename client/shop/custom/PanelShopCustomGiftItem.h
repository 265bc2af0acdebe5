#pragma once

#include "client/events/sales/PanelActivityCustomGiftItem.h"

// The same card in the shop, which says what is popular.
class PanelShopCustomGiftItem : public PanelActivityCustomGiftItem {
protected:
    void UpdateView() override;
};
