#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"
#include "toolkit/widgets/TextInput.h"

// Turns a code into a gift, and shows the code that the player can give to others.
class PanelGiftCodeMain : public SkeinPanel {
public:
    Ref<ui::Loader> RewardLoader; // what friends get for the player's own code
    Ref<ui::Text> CodeText;
    Ref<ui::TextInput> CodeInput;
    Ref<ui::Button> ClaimBtn;

    void OnSendCodeClick(ui::Event& event);
    void OnCopyClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;

private:
    void ChangeState(ui::Event& event);
    void OnOwnCode(const LobbyCdkeyRep::Data& reply);
    void OnRedeemed(const LobbyUseCdkeyRep::Data& reply);
};
