#pragma once

#include "client/events/ActivityPage.h"
#include "protocol/messages/lobby/login.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// What the player's first purchase brings, as a page of the events.
class PanelFirstChargeActivity : public ActivityPage {
public:
    Ref<ui::Button> GTipsBtn;
    Ref<ui::List> GItemList;
    void OnGetRewardClick(ui::Event& event);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& reply);
};
