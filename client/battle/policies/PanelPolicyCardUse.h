#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/policy.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/ProgressBar.h"

// The player's policy points, and the cards that bring new ones.
class PanelPolicyCardUse : public SkeinPanel {
public:
    Ref<ui::ProgressBar> SliderOwnCard;
    Ref<ui::List> ItemList;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    // Uses a card, or buys it with gems. Without a card it only asks. Each answer tells how things stand.
    void TryRequest(bool purchase, int32_t goodsId);
    void OnRecvPolicyInfo(const Shared<CheckPolicyItemRep::Data>& reply);

    Shared<CheckPolicyItemRep::Data> _data;
};
