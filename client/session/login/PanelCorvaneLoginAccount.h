#pragma once

#include "client/session/login/IAccountChannel.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/TextInput.h"

// Where the player logs in with an account of the makers, or opens one.
class PanelCorvaneLoginAccount : public SkeinPanel {
public:
    Ref<ui::TextInput> Email, Password, RePassword;
    Ref<ui::Button> PrivateToggle; // the agreement
    Ref<ui::Button> SavePasswordToggle;
    Ref<ui::RichText> Url;

    // Logs in or registers, by the page.
    void OnLoginClick(ui::Event& event);
    void OnSavePasswordClick(ui::Event& event);
    void OnForgetPasswordClick(ui::Event& event);
    void OnResendMailClick(ui::Event& event);
    void OnVerifiedClick(ui::Event& event);

protected:
    void Start() override;

private:
    bool IsLoginPage() const;
    void ShowKeptAccount();
    void KeepAccount() const;
    // The service may still know somebody.
    void AskService();
    void Register();
    IAccountChannel::LoggedIn Answer(void (PanelCorvaneLoginAccount::*answered)(bool, const std::string&,
                                                                                const std::string&));
    void OnLoggedIn(bool success, const std::string& nameOrCode, const std::string& accountId);
    void OnRegistered(bool success, const std::string& code, const std::string&);

    Ref<IAccountChannel> _channel;
    Ref<ui::Controller> _stateController;
    Ref<ui::Controller> _popUp_showController; // asks to look into the mail
    bool _isWaitAPI = false;
};
