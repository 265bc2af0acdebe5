/*
 * A list row that is given a ware and a callback by SetData, draws both sides of the trade in
 * UpdateView, and reports clicks through the callback.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/market.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A ware of a market, next to what it costs.
class PanelTradeExchangeItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText;
    Ref<ui::Loader> GConsumeGoodLoader, GTargetGoodLoader;
    void OnExchangeClick(ui::Event& event);

    using Ware = Shared<TradingMarketWare>;
    void SetData(const Ware& info, std::function<void(const Ware&)> chosen);

protected:
    void UpdateView() override;

private:
    // Shared with the offer, so a change of wasBought there shows at the next update.
    Ware _info;
    std::function<void(const Ware&)> _clickCallback;
};
