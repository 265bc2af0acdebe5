#pragma once

#include "client/events/sales/GiftBagsPage.h"

// Gift bags that the player fills himself.
class PanelActivityCustomGiftMain : public GiftBagsPage {
protected:
    void AddCard(const Shared<GemItemBean>& bag) override;
};
