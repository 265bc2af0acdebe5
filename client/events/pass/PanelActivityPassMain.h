#pragma once

#include "client/events/pass/PassPage.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"

// An activity pass: levels with a reward for everybody, and more for those who have bought the pass.
class PanelActivityPassMain : public PassPage {
public:
    Ref<ui::Text> GActivityName, TimeLabel, GActivityTitle;
    Ref<ui::Button> GTipsBtn, GBuyBtn;
    Ref<ui::Loader> GPaidIcon;
    Ref<ui::List> GItemList;
    void OnBuyClick(ui::Event& event);
    void OnGetAllClick(ui::Event& event);

protected:
    void UpdateView() override;

private:
    void ShowOffer();
    void ShowTrack();
    void ReceiveClickCallback();
};
