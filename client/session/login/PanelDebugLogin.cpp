/*
 * Fills in the name and password kept last, and on confirming keeps what was typed and sends it to
 * AccountManager.
 */
#include "client/session/login/PanelDebugLogin.h"

#include "client/session/login/AccountManager.h"
#include "engine/device/Preferences.h"

PANEL(PanelDebugLogin, nodes(userName, userPsw), clicks(OnConfirmClick));

static constexpr const char* LastName = "LastAccountName";
static constexpr const char* LastPassword = "F55_PASSWORD";

void PanelDebugLogin::Start()
{
    userName->SetText(Preferences::GetText(LastName));
    userPsw->SetText(Secrets::Get(LastPassword));
    SetStart();
}

void PanelDebugLogin::OnConfirmClick(ui::Event&)
{
    const std::string name = userName->GetText(), password = userPsw->GetText();
    Preferences::SetText(LastName, name);
    // An empty password is still sent, but leaves the kept one as it was.
    if (!password.empty()) Secrets::Set(LastPassword, password);
    AccountManager::Instance()->RequestAuthReq(name, password, {});
}
