#pragma once

#include "client/ui/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

#include <functional>

// A gift bag in the list, with the time that is left to buy it.
class PanelSpecialOffersItem : public SkeinPanel {
public:
    Ref<ui::Text> GNameText, GPercentText, GLimitDescText, GPriceText, GTimeText;
    Ref<ui::Loader> GIconLoader;

    void SetData(const Shared<GemItemBean>& itemBean, std::function<void()> ended);

protected:
    void UpdateView() override;

private:
    Shared<GemItemBean> _itemBean;
    std::function<void()> ended;
};
