#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A gift bag on the pages of the events hub: what is in it, what it costs, and how many and how long the role can still
// buy it.
class GiftBagCard : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GDescText, GPercentText, GEndTimeText, GBuyCountLimitText;
    Ref<ui::List> GGoodsList;
    Ref<ui::Button> GBuyBtn;
    Ref<ui::Loader> GBgLoader;
    void OnBuyItemClick(ui::Event& event);

    void SetData(const Shared<GemItemBean>& bean);

protected:
    void UpdateView() override;
    virtual void ShowGoods() = 0;
    // Beside what is left of it.
    virtual bool IsReady() const { return true; }
    void ShowBuyButton();

    Shared<GemItemBean> _bean;

private:
    void ShowTimeLeft();
};
