#pragma once

#include "client/events/ActivityPage.h"
#include "protocol/messages/lobby/officer_activity.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

// An activity in which the player exchanges goods for others, each exchange so many times.
class PanelExchangeMultipleMain : public ActivityPage {
public:
    Ref<ui::Text> ActiveTitle, TimeText;
    Ref<ui::Button> DescBtn;
    Ref<ui::List> GItemList;

    void SetData(Shared<DeadlineActiveInfo> info) override;

protected:
    void UpdateView() override;

private:
    void OnLobbyGetExchangeActivityRep(const LobbyGetExchangeActivityRep::Data& reply);
    void RefreshItemList();
    void Exchange(int32_t taskId);
    void OnExchanged(const LobbyUseExchangeActivityRep::Data& reply);

    // What the player has for the activity's exchanges, and how often each was done.
    LobbyGetExchangeActivityRep::Data _data;
};
