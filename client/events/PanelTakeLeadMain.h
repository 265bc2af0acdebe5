#pragma once

#include "client/events/PanelEvents.h"
#include "toolkit/widgets/Button.h"

// A gift bag that has a page of its own among the events.
class PanelTakeLeadMain : public SkeinPanel, public OpensWith<PanelEvents::Gifts> {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Button> BuyBtn;
    void OnBuyItemClick(ui::Event& event);

    void SetData(PanelEvents::Gifts gifts) override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<GemItemBean> _itemBean;
};
