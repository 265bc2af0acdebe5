#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/shop.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <optional>

// What a row and the large view of a ware have in common.
class ShopItemView : public SkeinPanel {
public:
    Ref<ui::Text> GPriceText, GCountText, GTimeText;
    Ref<ui::Loader> GIconLoader, GConsumeIconLoader;

    static int32_t PriceOf(const ShopItemBean& item);
    // The goods that it is paid with; 0 for a kind that isn't known.
    static int32_t CurrencyOf(const ShopItemBean& item);
    // How many the player can still have; none when that isn't limited.
    static std::optional<int32_t> LeftOf(const ShopItemBean& item);
    // On a panel with the controller "consumeType" and a loader for goods.
    static void ShowCurrency(const Ref<ui::Container>& panel, const Ref<ui::Loader>& icon, const ShopItemBean& item);

protected:
    // The name of the controller for its badge differs. The offer ends at `end`, if it is limited in time.
    void Show(const ShopItemBean& item, const char* sign, int64_t end, std::function<void()> over = {});
};
