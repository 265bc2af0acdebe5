/*
 * Declares the dialog for using a bag item. It hands the lobby's whole reply to the callback given
 * to InitPanel, so the caller can update its own view from it.
 */
#pragma once

#include "client/ui/goods/GoodsOperateBase.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "toolkit/widgets/Text.h"

// How many of an item the player uses.
class PanelBagUse : public GoodsOperateBase {
public:
    Ref<ui::Text> NameText;
    void OnUseClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    using Used = std::function<void(const LobbyExchangeGoodsRep::Data& received)>;
    void InitPanel(const OfficerBagBean& item, Used used);

private:
    void OnLobbyExchangeGoodsRep(const LobbyExchangeGoodsRep::Data& reply);

    Used _confirmCallback;
};
