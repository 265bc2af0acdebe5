/*
 * Declares the row for a gem pack, which holds the pack together with what to do when it is
 * tapped.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <functional>

// Some gems, and what they cost.
class PanelDiamondShopItem : public SkeinPanel {
public:
    Ref<ui::Text> GFirstBuyText, GPriceText;
    Ref<ui::RichText> GNormalNumText;
    Ref<ui::Loader> GIconLoader;
    void OnBuyGoodsClick(ui::Event& event);

    using Chosen = std::function<void(const Shared<GemItemBean>&)>;
    // Sets both together, so a row that is filled again doesn't report its former pack. The
    // callback must not be empty.
    void SetData(const Shared<GemItemBean>& itemBean, Chosen onBuyCallback);

protected:
    void UpdateView() override;

private:
    Shared<GemItemBean> _itemBean;
    Chosen _onBuyCallback;
};
