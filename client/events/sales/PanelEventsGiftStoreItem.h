#pragma once

#include "client/events/sales/GiftBagCard.h"

// A gift bag as it is.
class PanelEventsGiftStoreItem : public GiftBagCard {
protected:
    void ShowGoods() override;
};
