/*
 * A popup that knows nothing of markets or requests: SetData hands it the ware to show and the
 * action to run, and OnBuyClick closes it before running that action.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/market.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// Asks whether the player wants a ware.
class PanelExchangeDialog : public SkeinPanel {
public:
    Ref<ui::Loader> GTargetGoodLoader;
    Ref<ui::Text> GNameText;
    void OnBuyClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(std::function<void()> buy, const TradingMarketWare& info);
    using SkeinPanel::Close;

protected:
    void UpdateView() override;

private:
    std::function<void()> _onConfirmCallback;
    TradingMarketWare _info;
};
