/*
 * A list row that keeps the gift bag it was given and fills its icon, texts and price from it.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// A gift bag in the list of the shop.
class PanelGiftShopItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::RichText> GNameText;
    Ref<ui::Text> GPercentText, GLimitDescText, GPriceText;

    void SetData(Shared<GemItemBean> bag);

protected:
    void UpdateView() override;

private:
    // UpdateView reads it unchecked, so SetData has to come first.
    Shared<GemItemBean> _itemBean;
};
