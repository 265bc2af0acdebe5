/*
 * Lets the player pick a way to log in, each of which first has to pass HasAgreed. A guest goes
 * straight to DeviceLogin, while the three services share Login and differ just in the names they
 * hand it. The agreement is kept in Preferences at each click on the toggle, so Start can show it
 * again next time.
 */
#include "client/session/login/PanelLoginAccount.h"

#include "client/session/login/AccountManager.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Preferences.h"

PANEL(PanelLoginAccount, nodes(Toggle, Url),
      clicks(OnToggleClick, OnGuestClick, OnGooglePlayClick, OnFacebookClick, OnAppleClick));

static constexpr const char* Agreement = "Toggle";

void PanelLoginAccount::Start()
{
    Toggle->SetSelected(Preferences::GetInt(Agreement) == 1);
    Url->onLink.Add(this, [](ui::Event& event) { UIManager::Instance()->ShowWebView(event.data); });
    SetStart();
}

void PanelLoginAccount::OnToggleClick(ui::Event&)
{
    Preferences::SetInt(Agreement, Toggle->IsSelected());
    Monitor::SetLoginUserAgreement(Toggle->IsSelected());
}

bool PanelLoginAccount::HasAgreed() const
{
    // Tells the player why nothing happens, so callers just return.
    if (!Toggle->IsSelected()) Tell("UserAgreement_Tip1");
    return Toggle->IsSelected();
}

void PanelLoginAccount::OnGuestClick(ui::Event&)
{
    if (!HasAgreed()) return;
    Monitor::SetAccountLoginPlatform("Guest");
    AccountManager::Instance()->DeviceLogin();
}

void PanelLoginAccount::Login(const char* channelClass, const char* platform, const char* loginType) const
{
    if (!HasAgreed()) return;
    // Monitor learns the platform and the login type first, since a channel such as
    // StoreAccountChannel answers within the call.
    Monitor::SetAccountLoginPlatform(platform);
    Monitor::BeginLogin(loginType);
    AccountManager::Instance()->Login(channelClass);
}

void PanelLoginAccount::OnGooglePlayClick(ui::Event&)
{
    Login("GooglePlayAccountChannel", "GooglePlay", "GooglePlay");
}

void PanelLoginAccount::OnFacebookClick(ui::Event&)
{
    Login("FacebookAccountChannel", "Facebook", "FaceBook");
}

void PanelLoginAccount::OnAppleClick(ui::Event&)
{
    Login("AppleAccountChannel", "Apple", "Apple");
}
