#pragma once

#include "client/events/battlegift/PanelBattleGiftItem.h"
#include "client/ui/panels/OpensWith.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/ls/bubble_gift.h"
#include "toolkit/widgets/Graph.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct BattlefieldGiftpackage;
}

// The gift pack of a battlefield: bought once, it gives something for each level that the player reaches there.
class PanelBattleGift : public SkeinPanel, public OpensWith<int32_t> {
public:
    Ref<ui::Text> TitleText, CostText;
    Ref<ui::Loader> CostIcon; // of the goods that it costs
    Ref<ui::List> ItemList;
    Ref<ui::Graph> GEffectGraph;
    void OnBuyClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // Without it the pack is that of the battlefield.
    void SetData(int32_t giftId) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void RequestGiftPackageRecieveList();
    void OnGiftPackageRecieveListRep(const Shared<GiftPackageRecieveListRep::Data>& reply);
    void OnLobbyBagListRep(const LobbyBagListRep::Data& reply);
    PanelBattleGiftItem::State StateOf(const BattlefieldGiftpackageInfo& level) const;
    // In the order of the view's pages.
    enum class Payment { Items, Money, Gems, None };
    Payment GetPayment() const;
    Shared<GemItemBean> FindInStore() const;
    void UpdateCost();

    void BuyInStore();
    void BuyForItems();
    void AskForGems(const std::string& text, int32_t gems, Map<int32_t, int32_t> goods);
    void SendBuy(Map<int32_t, int32_t> goods);
    void Receive();

    int32_t _giftId = 0;
    const BattlefieldGiftpackage* _pack = nullptr;
    std::vector<const BattlefieldGiftpackageInfo*> _data; // levels
    Shared<GiftPackageRecieveListRep::Data> _data_levelInfo;
    bool _hasStoreTold = false;
    int32_t _itemOwnNum = 0; // of what it costs
    std::string _sourceTitleText;
    Timer _embers;
};
