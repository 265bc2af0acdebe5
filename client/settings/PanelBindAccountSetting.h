#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "client/ui/waiting/Waiting.h"
#include "protocol/messages/auth/auth.h"
#include "protocol/messages/lobby/accountBind.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <optional>

// With which accounts the player can log in. Binds another one: the player signs in there, the account server and the
// lobby tell whose it is, and when it is nobody's, it becomes the player's.
class PanelBindAccountSetting : public SkeinPanel {
public:
    Ref<ui::Button> FacebookBtn, GamecenterBtn, GoogleplayBtn;
    Ref<ui::Text> CorvaneEmail;

    void OnBindFacebookClick(ui::Event& event);
    void OnBindGameCenterClick(ui::Event& event); // the name is that of the button's place: it binds Google Play
    void OnChangeAccountClick(ui::Event& event);
    void OnOpenQZMenuClick(ui::Event& event);
    void OnDeleteClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    enum AccountType { Facebook = 2, GooglePlay = 3 };
    // What is being bound.
    struct NewAccount {
        AccountType type;
        std::string id;   // with its prefix: "FB@12"
        std::string name; // as the service tells it
        int32_t oldUserId = 0;
    };

    void OnBindInfo(const LobbyAccountBindInfoRep::Data& reply);
    void InitItem(Ref<ui::Button> button, AccountType type);
    void StartBind(AccountType type);
    void SignIn(AccountType type);
    void RequestCheck(const NewAccount& account);
    void RequestAccountInfo(const NewAccount& account);
    void OnAccountInfo(const NewAccount& account, const BindAccount& owner);
    void ShowReBindPanel(const NewAccount& account, const BindAccount& owner);
    void RequestConfire(const NewAccount& account);
    void Authorise(int32_t type, const std::string& accountId, std::function<void()> done);
    void RequestBind(const NewAccount& account);

    std::optional<Map<int32_t, Shared<BindAccount>>> _data; // by type; none before the lobby has told them
    Waiting _signIn;
};
