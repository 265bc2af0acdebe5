#pragma once

#include "client/shop/custom/PanelCustomGiftPopGoodsItem.h"
#include "client/ui/panels/OpensWith.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/List.h"

// The player chooses what a gift bag contains. It can be bought with what is saved.
class PanelCustomGiftPop : public SkeinPanel, public OpensWith<Shared<GemItemBean>, std::function<void()>> {
public:
    Ref<ui::List> GSlotList, GGoodsList;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(Shared<GemItemBean> bag, std::function<void()> saved) override;

protected:
    void UpdateView() override;

private:
    size_t CountSlots() const;
    void Tap(int32_t pos);
    void ShowChoice();

    Shared<GemItemBean> _gemItem;
    std::function<void()> _savecustomCallback;
    std::vector<CustomGoodsBean> _catchCustomGoodsBean; // in the order of the player's choice
    std::vector<Ref<PanelCustomGiftPopGoodsItem>> _csGoodsItemList;
};
