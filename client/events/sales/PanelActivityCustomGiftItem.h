#pragma once

#include "client/events/sales/GiftBagCard.h"

// A gift bag with places for goods that the player chooses. It is sold once all are chosen.
class PanelActivityCustomGiftItem : public GiftBagCard {
protected:
    void UpdateView() override;
    void ShowGoods() override;
    bool IsReady() const override;
};
