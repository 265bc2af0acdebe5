#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

#include <functional>

// A gift bag in the list, with the time that is left to buy it.
class PanelSpecialOffersItem : public SkeinPanel {
public:
    Ref<ui::RichText> GNameText;
    Ref<ui::Text> GPercentText, GLimitDescText, GPriceText, GTimeText;
    Ref<ui::Loader> GIconLoader;

    void SetData(const Shared<GemItemBean>& itemBean, std::function<void()> ended);

protected:
    void UpdateView() override;

private:
    Shared<GemItemBean> _itemBean;
    std::function<void()> _ended;
};
