#pragma once

#include "client/events/sales/GiftBagsPage.h"

// Gift bags, free or for money.
class PanelEventsGiftStore : public GiftBagsPage {
protected:
    void AddCard(const Shared<GemItemBean>& bag) override;
};
