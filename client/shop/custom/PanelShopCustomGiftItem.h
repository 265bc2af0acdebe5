#pragma once

#include "client/events/sales/PanelActivityCustomGiftItem.h"

// The same card in the shop.
class PanelShopCustomGiftItem : public PanelActivityCustomGiftItem {};
