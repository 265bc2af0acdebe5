#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// One month card: what it brings, how long the role still has it, and today's reward.
class PanelMonthCardItem : public SkeinPanel {
public:
    Ref<ui::Text> CardName, Discount, Time;
    Ref<ui::Loader> Bg, Icon;
    Ref<ui::Button> PayBtn, GetRewardBtn, GTipsBtn;
    Ref<ui::List> ItemList1, ItemList2;
    Ref<ui::Label> TotalReward1, TotalReward2, TotalReward3;
    void OnBuyClick(ui::Event& event);
    void OnGetRewardClick(ui::Event& event);

    enum MonthCardState { NotBuy, CanGetReward, NoReward };
    void SetData(const Shared<MothcardBean>& card, std::function<void()> claimed);

protected:
    void UpdateView() override;

private:
    void ShowState();
    void ShowTotal(const std::string& totalReward);
    void OnBought();
    void OnGainMonthcardRep(const GainMonthcardRep::Data& reply);

    Shared<MothcardBean> _mothcardBean;
    std::function<void()> _claimed;
    Shared<GemItemBean> _gemItem; // that sells it; none when nobody does
};
