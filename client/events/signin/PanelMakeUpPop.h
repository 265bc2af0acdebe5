#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/shop.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// Asks whether the player makes up a day that was missed: for items, or for gems when there are too few of them.
class PanelMakeUpPop : public SkeinPanel {
public:
    Ref<ui::Loader> GGoodsLabel;
    Ref<ui::Text> GGoodsNameText, GNeedGoodsNumText, GOwnerGoodsNumText, GNeedDiamondText;
    void OnCancelClick(ui::Event&) { Close(); }
    void OnConfirmClick(ui::Event&) { MakeUp(); }
    void OnBuyClick(ui::Event& event);

    // With the items that the player has.
    void SetData(int32_t makeupGoodNum, std::function<void()> callback);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLobbyShopListRep(const LobbyShopListRep::Data& reply);
    void OnLobbyPurchaseItemRep(const LobbyPurchaseItemRep::Data&) { MakeUp(); }
    void MakeUp();
    void OfferGems();

    int32_t _makeupGoodNum = 0;
    std::function<void()> _callback;
    int32_t _needGoodsId = 0, _needGoodsNum = 0;
    int32_t _needDiamondNum = 0; // for all of them
};
