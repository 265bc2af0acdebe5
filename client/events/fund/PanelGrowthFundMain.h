#pragma once

#include "client/events/pass/PassPage.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// A fund that is bought once. It brings something at once, and a reward at each of the levels that the role reaches.
class PanelGrowthFundMain : public PassPage {
public:
    Ref<ui::Button> BuyBtn, GTipsBtn;
    Ref<ui::Text> GActivityName, GSubActivityName, GValueBonus;
    Ref<ui::List> GActivityItemList, GFirstRewardItemList;
    void OnBuyButtonClick(ui::Event& event);
    void OnGetRewardButtonClick(ui::Event&) { GetReward(); }

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Tasks = std::vector<Shared<DeadlineMissionInfo>>;

    Tasks GetStages() const;
    std::vector<int32_t> GetClaimable() const;
    void ShowStages();
    void GetReward();

    LobbyRoleInfoRep::Data _roleData; // its level and experience
};
