#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_affairs.h"
#include "toolkit/widgets/List.h"

// Goods that give a city another place in its waiting queue: the player uses what he has, or buys it.
class PanelAffairBuyQueue : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    void OnCloseClick(ui::Event&) { Close(); }
    void OnBuyTakeLeadClick(ui::Event& event);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnInternalAffairsInfoRep(const InternalAffairsInfoRep::Data& reply);
    void OnPurchaseClick(int32_t goodsId);
    void TryRequest(bool purchase, int32_t goodsId);

    InternalAffairsInfoRep::Data _data;
};
