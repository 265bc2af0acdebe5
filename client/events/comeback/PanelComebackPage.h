#pragma once

#include "client/events/comeback/ComebackSide.h"
#include "protocol/messages/lobby/role_activity.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"
#include "toolkit/widgets/TextInput.h"

// For whoever returns: the code of the player who has invited him, and his tasks.
class PanelComebackPage : public ComebackSide {
public:
    Ref<ui::TextInput> GCodeInput;
    Ref<ui::Loader> GRewardIconLoader;
    Ref<ui::Text> GRewardNumText;
    void OnInviteCodeConfirmClick(ui::Event& event);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowReward();
    void OnLobbyUseActivityCodeRes(const LobbyUseActivityCodeRep::Data& reply);
};
