/*
 * Handles two codes that have nothing to do with each other. The player's own code and its reward
 * are asked for at the start and shown when the reply comes. A code typed by the player is
 * trimmed, sent to the lobby, and its result is told and reported.
 */
#include "client/settings/PanelGiftCodeMain.h"

#include "client/session/reports/Monitor.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"
#include "engine/device/Device.h"
#include "engine/text/Trim.h"

#include <strings.h>

PANEL(PanelGiftCodeMain, nodes(RewardLoader, CodeText, CodeInput, ClaimBtn),
      clicks(OnSendCodeClick, OnCopyClick, OnCloseClick), controllers(HasCode));

void PanelGiftCodeMain::Start()
{
    CodeInput->onChange.Add(this, &PanelGiftCodeMain::ChangeState);
    CodeInput->onSubmit.Add(this, &PanelGiftCodeMain::OnSendCodeClick);
    ClaimBtn->SetEnabled(false);
    AskToShow<LobbyCdkeyReq, LobbyCdkeyRep>(this, {}, &PanelGiftCodeMain::OnOwnCode);
    SetStart();
}

void PanelGiftCodeMain::ChangeState(ui::Event&)
{
    ClaimBtn->SetEnabled(!CodeInput->GetText().empty());
}

void PanelGiftCodeMain::OnOwnCode(const LobbyCdkeyRep::Data& reply)
{
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(RewardLoader)->SetData(reply.goodsId, reply.value);
    SetPage("HasCode", "on");
    CodeText->SetText(reply._cdkey);
}

void PanelGiftCodeMain::OnSendCodeClick(ui::Event&)
{
    const std::string code = Trim(CodeInput->GetText()); // a copied one may have a blank at its end
    // Needed although the button is disabled for an empty text: onSubmit comes here without the
    // button, and a text of blanks enables it but is trimmed to nothing.
    if (code.empty()) return;
    // For players whom the makers ask for it.
    if (strcasecmp(code.c_str(), "/deviceid") == 0) {
        // Letter case is ignored, so /DeviceID works too. The word is not sent to the lobby as a
        // code.
        UIManager::Instance()->ShowErrorMessage(Device::Id() + " copied to clipboard");
        return Utility::CopyToClipborad(Device::Id());
    }
    Ask<LobbyUseCdkeyReq, LobbyUseCdkeyRep>(this, {._cdkey = code},
                                            EvenRefused([this](const auto& reply) { OnRedeemed(reply); }));
}

void PanelGiftCodeMain::OnRedeemed(const LobbyUseCdkeyRep::Data& reply)
{
    // The text's key is the reply's code plus 100000: code 12 is told with the text "100012".
    Tell(std::to_string(reply.code + 100000));
    Monitor::GetCDKey(reply.success);
}

void PanelGiftCodeMain::OnCopyClick(ui::Event&)
{
    Utility::CopyToClipborad(CodeText->GetText());
    Tell("PanelGiftCode_CopyOK");
    Monitor::ShareCDKey("Clipboard");
}

void PanelGiftCodeMain::OnCloseClick(ui::Event&)
{
    Close();
}
