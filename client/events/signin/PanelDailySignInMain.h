#pragma once

#include "client/core/time/ServerDate.h"
#include "client/events/signin/PanelDailySignInItem.h"
#include "client/events/signin/PanelSumSignInRewardItem.h"
#include "protocol/messages/lobby/login_sign.h"
#include "toolkit/widgets/List.h"

// The page of the newer way to sign in, by the calendar: missed days can be made up, and the number of signed days
// brings rewards of its own.
class PanelDailySignInMain : public SkeinPanel {
public:
    Ref<ui::Text> GResetPromptText, GSumSignInCountText;
    Ref<ui::List> GItemList, GSumSignInRewardList;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using State = LobbyDailySignNewRes::Data;

    void OnDayClick(int32_t day);
    void Sign(int32_t day);
    void ClaimTotal();
    void OnLobbyDailySignNewRes(const State& reply);

    e_DailySigninState GetSigninStateByDay(int32_t day) const;
    e_SumSigninRewardState GetSumSiginRewardState(const DailySignTotal& reward) const;
    int32_t SignedDays() const { return static_cast<int32_t>(_state.signMap.size()); }
    void ShowDays();
    void ShowTotals();

    State _state;
    ServerDate _today; // as it is shown
};
