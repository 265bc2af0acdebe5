/*
 * Declares the dialog that splits one item among several goods. The rows are the only record of
 * the choices: no total is stored, and MaxGoodsNum sums them anew whenever a limit, the progress
 * text or the request needs it.
 */
#pragma once

#include "client/officers/bag/PanelBagSelectedExchangeItem.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

// The player exchanges some of an item, each for one of several goods.
class PanelBagSelectedExchange : public SkeinPanel {
public:
    Ref<ui::List> SelectedItemList;
    Ref<ui::RichText> DescRichText, ProcessRichText;
    Ref<ui::Button> ConfirmBtn;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    using Exchanged = std::function<void(const LobbySelectExchangeGoodsRep::Data& received)>;
    void InitPanel(const OfficerBagBean& item, Exchanged exchanged);

private:
    // The sum of all choices.
    int32_t MaxGoodsNum() const;
    void OnChange();
    void OnLobbySelectExchangeGoodsRep(const LobbySelectExchangeGoodsRep::Data& reply);

    // Refs to the row panels, so that sums and limits can be worked out without asking the list
    // widget.
    std::vector<Ref<PanelBagSelectedExchangeItem>> _csSelectedItemList;
    int32_t _goodId = 0;
    int32_t _goodNum = 0; // owned
    Exchanged _callback;
};
