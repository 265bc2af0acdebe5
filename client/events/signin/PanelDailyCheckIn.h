#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/login_sign.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The page of the plain way to sign in: once a day, and the n-th time in a month gives the n-th reward.
class PanelDailyCheckIn : public SkeinPanel {
public:
    Ref<ui::Text> LblResetTime, LblSignedTimes;
    Ref<ui::List> ItemList;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void Claim();
    void OnClaimed(const LobbyDailySignRes::Data& reply);
    void OnRecvShowCheckIn(const LobbyDailySignRes::Data& reply);

    int32_t _signedNum = 0; // this month
    bool _signedToday = false;
};
