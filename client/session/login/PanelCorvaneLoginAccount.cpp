/*
 * Runs login by email and registration on one panel, where page 0 of the state controller is the
 * login and any other page the registration. Start hides the panel and asks the channel for a
 * login; OnLoggedIn shows it again with the answer, or closes it and hands the account to
 * AccountManager. Logins and registrations are answered through Answer, which drops the answer
 * when the panel is gone and lifts _isWaitAPI, the mark that keeps a second click from sending
 * another request.
 */
#include "client/session/login/PanelCorvaneLoginAccount.h"

#include "client/core/texts/Localization.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/ICorvaneChannel.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"
#include "engine/device/Preferences.h"
#include "protocol/codec/Text.h"
#include "toolkit/stage/Controller.h"

PANEL(PanelCorvaneLoginAccount, nodes(Email, Password, RePassword, PrivateToggle, SavePasswordToggle, Url),
      clicks(OnLoginClick, OnSavePasswordClick, OnForgetPasswordClick, OnResendMailClick, OnVerifiedClick),
      controllers(state, popUp_show));

static constexpr const char* KeptEmail = "CorvaneEmail";
static constexpr const char* KeptPassword = "Password";
static constexpr const char* KeepsPassword = "SavePasswordToggle";

// || binds tighter than ?:, so the code's own text is told when the texts have it or ReadInt gives
// something true for it; otherwise it is the general connection error. Code 20012 becomes
// MES_KEY_20012.
static void ShowCode(const std::string& code)
{
    Log::Warning("error code : {}", code);
    const std::string key = "MES_KEY_" + code;
    std::string text;
    Tell(Localization::GetById(key, text) || config::ReadInt(code) ? key : "MES_KEY_CONNECT_ERROR");
}

void PanelCorvaneLoginAccount::Start()
{
    _channel = AccountManager::Instance()->CurChannel();
    _stateController = Panel->GetController("state");
    _popUp_showController = Panel->GetController("popUp_show");
    SavePasswordToggle->SetSelected(Preferences::GetInt(KeepsPassword) == 1);
    ShowKeptAccount();
    Url->onLink.Add(this, [](ui::Event& event) { UIManager::Instance()->ShowWebView(event.data); });
    // KeepAccount stores the email with each answer on the login page, so submitting the same one
    // again asks nothing.
    Email->onSubmit.Add(this, [this](ui::Event&) {
        if (Email->GetText() != Preferences::GetText(KeptEmail)) AskService();
    });
    _stateController->onChange.Add(this, [this](ui::Event&) {
        ShowKeptAccount();
        AskService();
    });
    SetStart();
    Panel->SetVisible(false);
    _channel->Login(Answer(&PanelCorvaneLoginAccount::OnLoggedIn));
}

bool PanelCorvaneLoginAccount::IsLoginPage() const
{
    return _stateController->GetSelectedIndex() == 0;
}

void PanelCorvaneLoginAccount::ShowKeptAccount()
{
    Email->SetText(IsLoginPage() ? Preferences::GetText(KeptEmail) : "");
    Password->SetText(IsLoginPage() ? Secrets::Get(KeptPassword) : "");
}

// With the toggle off, an empty text replaces the kept password, so turning it off takes effect
// here and not at the click, which stores just the toggle.
void PanelCorvaneLoginAccount::KeepAccount() const
{
    Preferences::SetText(KeptEmail, Email->GetText());
    Secrets::Set(KeptPassword, SavePasswordToggle->IsSelected() ? Password->GetText() : "");
}

void PanelCorvaneLoginAccount::AskService()
{
    _channel->LoginOut([](bool, const std::string&) {});
    _channel->Login(Answer(&PanelCorvaneLoginAccount::OnLoggedIn));
}

// The service may take longer than the player stays here.
IAccountChannel::LoggedIn PanelCorvaneLoginAccount::Answer(
    void (PanelCorvaneLoginAccount::*answered)(bool, const std::string&, const std::string&))
{
    return [self = Ref(this), answered](bool success, const std::string& first, const std::string& second) {
        if (!self) return;
        // Lifted before the handler runs, so that the handler finds the panel free for another
        // request.
        self->_isWaitAPI = false;
        (self.Get()->*answered)(success, first, second);
    };
}

// --- Log in, or register

void PanelCorvaneLoginAccount::OnLoginClick(ui::Event&)
{
    if (_isWaitAPI) return;
    if (!IsLoginPage()) return Register();
    _isWaitAPI = true;
    _channel.As<ICorvaneChannel>()->LoginByEmail(Email->GetText(), Password->GetText(),
                                                 Answer(&PanelCorvaneLoginAccount::OnLoggedIn));
}

void PanelCorvaneLoginAccount::Register()
{
    constexpr uint32_t Shortest = 6, Longest = 18;
    const uint32_t length = qvio::Utf16Length(Password->GetText());
    if (!PrivateToggle->IsSelected()) return Tell("UserAgreement_Tip1");
    // Both ends are allowed: a length of 6 or 18 passes, 5 or 19 does not.
    if (length < Shortest || length > Longest) return Tell("MES_KEY_20007");
    if (Password->GetText() != RePassword->GetText()) return Tell("MES_KEY_20012");
    // Set only once the checks have passed: after a refusal no answer would come to lift it, and
    // the button would stay dead.
    _isWaitAPI = true;
    _channel.As<ICorvaneChannel>()->RegisterEmail(Email->GetText(), Password->GetText(), RePassword->GetText(),
                                                  Answer(&PanelCorvaneLoginAccount::OnRegistered));
}

void PanelCorvaneLoginAccount::OnRegistered(bool success, const std::string& code, const std::string&)
{
    if (success) {
        // Taken before the page changes, since the change runs ShowKeptAccount, which overwrites
        // the field with the kept email.
        const std::string email = Email->GetText();
        _stateController->SetSelectedIndex(0);
        Email->SetText(email); // not the one that was used here before: the link goes to the new one
        _popUp_showController->SetSelectedIndex(1);
    } else if (!code.empty()) {
        ShowCode(code);
    }
}

void PanelCorvaneLoginAccount::OnLoggedIn(bool success, const std::string& nameOrCode, const std::string& accountId)
{
    constexpr const char* NotVerified = "-1";
    Panel->SetVisible(true);
    if (IsLoginPage()) KeepAccount();
    if (success) {
        Close();
        AccountManager::Instance()->LoginCallback(true, nameOrCode, accountId);
    } else if (nameOrCode == NotVerified) {
        // The first -1 opens the pop-up and asks once more; if that is answered with -1 too, it
        // ends here instead of asking forever.
        if (_popUp_showController->GetSelectedIndex() == 1) return;
        _popUp_showController->SetSelectedIndex(1);
        AskService();
    } else if (!nameOrCode.empty()) {
        // A failure without a code stays silent, as StoreAccountChannel shows a message of its
        // own.
        ShowCode(nameOrCode);
    }
}

// --- Password and mail

void PanelCorvaneLoginAccount::OnSavePasswordClick(ui::Event&)
{
    Preferences::SetInt(KeepsPassword, SavePasswordToggle->IsSelected());
}

void PanelCorvaneLoginAccount::OnForgetPasswordClick(ui::Event&)
{
    _channel.As<ICorvaneChannel>()->ForgetPwd();
}

void PanelCorvaneLoginAccount::OnResendMailClick(ui::Event&)
{
    _channel.As<ICorvaneChannel>()->ReSendMail(Email->GetText(), [self = Ref(this)](bool success) {
        // Told even when the panel has gone; only the pop-up needs it.
        Tell(success ? "CORVANE_RESEND_EMAIL" : "MES_KEY_20039");
        if (success && self) self->_popUp_showController->SetSelectedIndex(0);
    });
}

void PanelCorvaneLoginAccount::OnVerifiedClick(ui::Event&)
{
    _popUp_showController->SetSelectedIndex(0);
}
