#pragma once

#include "client/events/ActivityPage.h"
#include "client/events/cards/PanelFlipcardManager.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

// Sixteen cards to flip, each with a prize. Full rows and columns bring more, and all of them together the last prize;
// then the board can begin anew.
class PanelFlipcardMain : public ActivityPage {
public:
    Ref<ui::Text> GTitleText, GLeftTimeText, GConsumeNumText;
    Ref<ui::Button> GTipsBtn;
    Ref<ui::List> GFlipcardList, GRowRewardList, GColumnRewardList;
    Ref<ui::Container> GFinalReward;
    Ref<ui::Loader> GConsumeItemLoader;
    void OnResetClick(ui::Event& event);

    void SetData(Shared<DeadlineActiveInfo> info) override;

protected:
    void OnDisable() override;
    void UpdateView() override;

private:
    using Place = PanelFlipcardManager::Place;

    int32_t GetFlipcardId() const;
    void RequestBoard();
    void OnBoard(const Shared<ActivityFlipcardRes::Data>& newBoard);
    void ShowCards();
    void ShowRewards();
    void ShowCost();

    void Flip(Place place);
    void OnFlipped(const DoFlipcardRes::Data& reply);
    void Reveal(Place line, const FlipcardBean& won);
    void Reset();

    PanelFlipcardManager _board;
};
