#pragma once

#include "client/shop/gifts/PanelGiftShopMain.h"

// Gift bags with what it takes to draw officers.
class PanelDrawOfficerShop : public PanelGiftShopMain {
protected:
    bool IsHere(const LobbyGiftbag& row) const override;
};
