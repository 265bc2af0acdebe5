/*
 * Shows which accounts are bound to the player and binds another through a chain of asynchronous
 * steps. A click leads over StartBind to SignIn, where the service gives a name and an id, and
 * RequestCheck asks the account server about them. A free account goes on to RequestConfire and
 * RequestBind; for a taken one the owner is looked up first, which may end in an offer to play on
 * as that owner. Each step hands a NewAccount to the next by value. _data holds the lobby's latest
 * map of bindings, and without it no binding starts.
 */
#include "client/settings/PanelBindAccountSetting.h"

#include "client/core/ChannelManager.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/texts/Localization.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/PanelBindAccount.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/session/scenes/Logo.h"
#include "client/settings/PanelDeleteAccount.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"
#include "client/ui/waiting/ErrCodeManager.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

PANEL(PanelBindAccountSetting, nodes(FacebookBtn, GamecenterBtn, GoogleplayBtn, CorvaneEmail),
      clicks(OnBindFacebookClick, OnBindGameCenterClick, OnChangeAccountClick, OnOpenQZMenuClick, OnDeleteClick,
             OnCloseClick),
      controllers(PlatformState));

// They go to the lobby's address, although they carry no session.
template <>
constexpr bool IsForLobby<AccountBindAuthCheckReq> = true;
template <>
constexpr bool IsForLobby<AccountBindAuthConfireReq> = true;

namespace {

// The name is what the player reads; channelClass is the key by which SignIn finds the channel to
// sign in with.
struct Service {
    const char* name;
    const char* channelClass;
};

constexpr Service FacebookService{"Facebook", "FacebookAccountChannel"},
    GoogleService{"Google Play", "GooglePlayAccountChannel"};

const Service& ServiceOf(int32_t type)
{
    // Compares a type of this panel with the lobby's constant, so the enum AccountType has to keep
    // the same number for Facebook. Any other type gives Google.
    return type == LobbyAccountBindReq::FACE_BOOK ? FacebookService : GoogleService;
}

// Tells whether the account bound now is the one just signed in with, going by names. With "Ann"
// bound, signing in as "Ann" gives true, while "Bob", owned by a "Bob", gives false. A bound
// account without a name counts as the same.
bool IsSame(const BindAccount& bound, const std::string& name, const BindAccount& owner)
{
    return bound._nickName.empty() || bound._nickName == name || bound._nickName == owner._nickName;
}

}

void PanelBindAccountSetting::Start()
{
    enum { Services, OwnEmail = 2 };
    SetPage("PlatformState", ChannelManager::GetIsCorvane() ? OwnEmail : Services);
    CorvaneEmail->SetText(Preferences::GetText("CorvaneEmail"));
    const bool canBind = !Session::CurrentAccount().starts_with("AP@") && !ChannelManager::GetIsHuaiwei() &&
                         !ChannelManager::GetIsLunsha();
    for (const auto& button : {FacebookBtn, GoogleplayBtn})
        button->SetVisible(canBind);
    SetData();
    SetProtocol();
    SetStart();
}

void PanelBindAccountSetting::SendProtocol()
{
    AskToShow<LobbyAccountBindInfoReq, LobbyAccountBindInfoRep>(this, {}, &PanelBindAccountSetting::OnBindInfo);
}

void PanelBindAccountSetting::OnBindInfo(const LobbyAccountBindInfoRep::Data& reply)
{
    _data = reply.bindMap;
    if (Session::RoleData) Session::RoleData->accountBindNum = static_cast<int32_t>(_data->size());
    UpdateAfterProtocol();
}

void PanelBindAccountSetting::UpdateView()
{
    // The view can be drawn before the lobby has answered; the items then wait until OnBindInfo
    // has filled _data.
    if (!_data) return;
    InitItem(FacebookBtn, Facebook);
    InitItem(GoogleplayBtn, GooglePlay);
}

// Shows one service's button as bound or free. A bound account also ends the reminder to bind, and
// if it is marked as changed it is reported to the account server. The mark is cleared in the
// shared BindAccount as it is read, so a later UpdateView over the same data doesn't report it
// again.
void PanelBindAccountSetting::InitItem(Ref<ui::Button> button, AccountType type)
{
    const Shared<BindAccount>* bound = _data->Get(type);
    button->GetChild("Service")->SetText(ServiceOf(type).name);
    button->GetController("Binding")->SetSelectedIndex(bound != nullptr);
    button->SetText(bound ? (*bound)->_nickName : Localization::Get("ROLE_INFO_NO_BIND"));
    if (!bound) return;
    Reminders::Set(RemindType::Bind, false);
    // The account behind it has changed: the account server has to know.
    if (std::exchange((*bound)->accountIsChange, false)) Authorise(type, (*bound)->_accountId, [] {});
}

// --- Another account, step by step

void PanelBindAccountSetting::OnBindFacebookClick(ui::Event&)
{
    StartBind(Facebook);
}

void PanelBindAccountSetting::OnBindGameCenterClick(ui::Event&)
{
    StartBind(GooglePlay);
}

void PanelBindAccountSetting::StartBind(AccountType type)
{
    // OnAccountInfo reads _data without a test at the far end of the chain, so it has to be there
    // before the first step.
    if (!_data) return;
    if (type != GooglePlay) return SignIn(type);
    // Else it signs in with the account that it knows.
    AccountManager::Instance()->LoginOut([self = Ref(this), type](bool success, const std::string&) {
        if (self && success) self->SignIn(type);
    });
}

void PanelBindAccountSetting::SignIn(AccountType type)
{
    const auto channel = AccountManager::Instance()->FindChannel(ServiceOf(type).channelClass);
    if (!channel) return;
    // The service's own screen may stand before the client for long.
    ResourceLoader::IsForceNoPause = true;
    // This waiting isn't meant to end by itself: the callback below ends it by emptying _signIn,
    // and if the panel goes first, the member goes with it.
    _signIn = Waiting(UIWaitingEndType::Never);
    channel->Login([self = Ref(this), type](bool success, const std::string& name, const std::string& id) {
        if (self) self->_signIn = {};
        // This flag belongs to the whole client, so it is reset even when the panel has been
        // closed meanwhile. Going on needs the panel, and also a name and an id, since the later
        // steps send both.
        ResourceLoader::IsForceNoPause = false;
        if (self && success && !name.empty() && !id.empty()) self->RequestCheck({type, id, name});
    });
}

void PanelBindAccountSetting::RequestCheck(const NewAccount& account)
{
    Ask<AccountBindAuthCheckReq, AccountBindAuthCheckRep>(
        this, {.userId = Session::EnterBattleData->userId, .type = account.type, ._accountName = account.id},
        [this, account](const AccountBindAuthCheckRep::Data& reply) {
            // SUCCESS means that the account is free, and oldUserId stays 0. Any other code is
            // taken as the user id of its present owner: a reply of 4711 becomes oldUserId 4711,
            // with which RequestAccountInfo asks who that is.
            if (reply.statusCode == AccountBindAuthCheckRep::SUCCESS) return RequestConfire(account);
            NewAccount taken = account;
            taken.oldUserId = reply.statusCode;
            RequestAccountInfo(taken);
        });
}

void PanelBindAccountSetting::RequestAccountInfo(const NewAccount& account)
{
    Ask<LobbySelectAccountInfoReq, LobbySelectAccountInfoRep>(
        this, {.userId = account.oldUserId, .accountType = account.type},
        [this, account](const LobbySelectAccountInfoRep::Data& reply) { OnAccountInfo(account, reply.bindInfo); });
}

void PanelBindAccountSetting::OnAccountInfo(const NewAccount& account, const BindAccount& owner)
{
    // An owner without a name doesn't stand in the way, and the binding goes on. The account still
    // carries oldUserId, which RequestBind passes to the lobby.
    if (owner._nickName.empty()) return RequestConfire(account);
    const Shared<BindAccount>* bound = _data->Get(account.type);
    // The offer to change comes when this role has no account of the service yet or a different
    // one. If it has the same one already, there is nothing to bind and a message says so.
    if (!bound || !IsSame(**bound, account.name, owner)) return ShowReBindPanel(account, owner);
    Tell("WARNING", Localization::Rich("ROLE_INFO_BIND_TIP3", {ServiceOf(account.type).name}), "MsgBox_OK");
}

// It belongs to another role: the player can go on as that one.
void PanelBindAccountSetting::ShowReBindPanel(const NewAccount& account, const BindAccount& owner)
{
    UIManager::Instance()->AddPopupPanel<PanelBindAccount>()->Init({.title = ServiceOf(account.type).name,
                                                                    .name = owner._accountName,
                                                                    .icon = owner._accountCoin,
                                                                    .curExp = owner.accountExp,
                                                                    .maxExp = owner.accountMaxExp,
                                                                    .level = owner.accountTitle},
                                                                   [id = account.id](bool changes) {
                                                                       if (!changes) return;
                                                                       // The id has to be in place before the restart,
                                                                       // because the client logs in with the current
                                                                       // account. The callback holds just this id, so it
                                                                       // doesn't need the panel; if the player declines,
                                                                       // nothing changes.
                                                                       AccountManager::SetCurrentAccount(id);
                                                                       Logo::Reload();
                                                                   });
}

// Reports an account to the account server and calls done if it agrees. On any other status the
// error is shown and done is dropped, which ends the chain. InitItem passes an empty done because
// nothing follows there, RequestConfire one that goes on to the lobby.
void PanelBindAccountSetting::Authorise(int32_t type, const std::string& accountId, std::function<void()> done)
{
    Ask<AccountBindAuthConfireReq, AccountBindAuthConfireRep>(
        this,
        {.userId = Session::EnterBattleData->userId,
         .type = type,
         ._accountName = accountId,
         ._xid = "D@" + Device::Id()},
        [done = std::move(done)](const AccountBindAuthConfireRep::Data& reply) {
            if (reply.statusCode != AccountBindAuthConfireRep::SUCCESS)
                ErrCodeManager::ShowServerError(reply.statusCode);
            else
                done();
        });
}

void PanelBindAccountSetting::RequestConfire(const NewAccount& account)
{
    // The account server is asked before the lobby. The other way round the lobby could list an
    // account that the account server has refused.
    Authorise(account.type, account.id, [this, account] { RequestBind(account); });
}

void PanelBindAccountSetting::RequestBind(const NewAccount& account)
{
    // oldUserId is 0 for an account that the check found free, and otherwise the owner's id from
    // that check.
    Ask<LobbyAccountBindReq, LobbyAccountBindRep>(
        this, {.type = account.type, ._account = account.id, ._nickName = account.name, .oldUserId = account.oldUserId},
        [this, id = account.id](const LobbyAccountBindRep::Data& reply) {
            // From now on the client logs in with it.
            AccountManager::SetCurrentAccount(id);
            // The reply brings the map with the new binding; it replaces the old one, and the
            // buttons are redrawn from it without asking the lobby again.
            _data = reply.bindMap;
            UpdateView();
        });
}

// --- Other accounts, and none

void PanelBindAccountSetting::OnChangeAccountClick(ui::Event&)
{
    Confirm(this, "WARNING", Localization::Rich("ROLE_INFO_CHANGE_ACCOUNT"), [this] {
        Close();
        AccountManager::Instance()->ChangeAccount();
    });
}

void PanelBindAccountSetting::OnOpenQZMenuClick(ui::Event&)
{
    // A channel that isn't an IQZChannel has no such menu, and the click then does nothing.
    if (const auto platform = AccountManager::Instance()->CurChannel().As<IQZChannel>()) platform->OpenMenu();
}

void PanelBindAccountSetting::OnDeleteClick(ui::Event&)
{
    UIManager::Instance()->AddPopupPanel<PanelDeleteAccount>();
}

void PanelBindAccountSetting::OnCloseClick(ui::Event&)
{
    Close();
}
