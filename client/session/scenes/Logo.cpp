/*
 * Runs the start of the client as one routine, from a message left by the last run to the loading
 * of the lobby. OnCreate sets the services up before Start begins ProcessLogin, which waits in
 * turn for the message, the account service, the gateways and the player's reading of changed
 * privacy terms. Stopped or failing gateways end the routine there, and the lobby isn't loaded.
 * Reload closes the circle: it ends what is under way and loads the start scene again, and the
 * static _message carries its text across the change of scene.
 */
#include "client/session/scenes/Logo.h"

#include "client/core/ChannelManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/RoleManager.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/session/cheats/Cheater.h"
#include "client/session/login/AccountManager.h"
#include "client/session/login/LobbySession.h"
#include "client/session/login/LogoGateway.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/Scenes.h"
#include "client/session/scenes/SessionShell.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/PanelResourceLoading.h"
#include "engine/Scene.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

COMPONENT(Logo);

Logo::Message Logo::_message;

void Logo::OnCreate()
{
    // The last scene has said its last. Back from a battle the same role plays on.
    if (!LobbySession::BackFromeBattle) GameUtils::EndRole();
    SessionShell::Instance();
    Monitor::Init();
    Cheater::Init();
    AccountManager::Instance()->Init();
    _gateway = Owner().Add<LogoGateway>();
}

void Logo::Start()
{
    StartRoutine(ProcessLogin());
}

Routine Logo::ProcessLogin()
{
    if (!_message.msg.empty()) {
        co_await ShowBox(_message.title, _message.msg, _message.btnName);
        _message = {};
    }
    // On this channel the Init called in OnCreate may still be under way, and the steps below have
    // to wait for it.
    if (ChannelManager::GetIsHuaiwei()) co_await Until(AccountManager::IsInit);

    // Set here as well as after the query, because the early returns below leave it at this value.
    LobbySession::ShowDebugServers = CommonConfig::Instance().GateServerPath().empty();
    co_await _gateway->Query();
    if (_gateway->IsGatewayStoped) {
        _gateway->ShowNotice();
        co_return;
    }
    if (!_gateway->IsGatewayOK()) {
        _gateway->ShowError();
        co_return;
    }
    if (Device::CutOut > 0) GetCutoutHeight(std::to_string(Device::CutOut));
    ResourceLoader::InitAssetRoot(AssetsUrl);
    if (HasNewPrivacyVersion()) {
        co_await ShowBox(Localization::Get("PRIVACY_TITLE"), Localization::Get("PRIVACY_CHANGED"),
                         Localization::Get("PRIVACY_ACCEPT"));
        // Stored after the box has been read, so a client that ends while it is open asks again at
        // the next start.
        Preferences::SetInt("PrivateVersion", GameUtils::Switch("PrivateVersion", 0));
    } else {
        co_await Cheater::Instance()->CheckCheaterData();
        // Without gateways nobody but the player can name a lobby.
        LobbySession::ShowDebugServers =
            Cheater::GetValue(Cheater::KEY_PASSGATEWAY) || CommonConfig::Instance().GateServerPath().empty();
    }
    Scene::Load(Scenes::Lobby);
}

void Logo::GetCutoutHeight(const std::string& height)
{
    if (!GameUtils::Switch("noCutoutMode", false)) GameUtils::SetCutountMode(height);
}

// Until the player has read it. While it is open, nothing else that asks for a new start is told.
Routine Logo::ShowBox(std::string title, std::string text, std::string button)
{
    // One start can show two boxes, the message and then the privacy terms. Without the reset the
    // second wait would end at once on the first one's answer.
    _isRead = false;
    UIManager::Instance()->ShowMessageBox(title, text, button, {}, [self = Ref(this)](int32_t) {
        if (self) self->_isRead = true;
    });
    co_await Until([this] { return _isRead; });
}

// Without a stored version this is the first run: the version is noted and nothing is asked. Later
// a difference counts if the game's settings name a version: with 2 stored and 3 named the player
// is asked, with 3 stored and none named not.
bool Logo::HasNewPrivacyVersion()
{
    int32_t version = 0;
    const bool isAsked = GameUtils::TryGetValueInGameJson("PrivateVersion", version);
    if (Preferences::Has("PrivateVersion")) return isAsked && Preferences::GetInt("PrivateVersion") != version;
    Preferences::SetInt("PrivateVersion", version);
    return false;
}

void Logo::Reload(const std::string& title, const std::string& text, const std::string& button)
{
    if (!_message.msg.empty()) return;
    _message = {title, text, button};
    Reload();
}

void Logo::Reload()
{
    // What outlives the scenes and is under way for the player ends here.
    ResourceLoader::Instance()->StopRoutines();
    AccountManager::Instance()->EndLogin();
    const auto screen = UIManager::Instance();
    if (const auto loading = screen->GetPanelResourceLoading()) loading->HideProgress();
    screen->ShowLoadingBkg();
    GameUtils::ShowMainUI(false);
    LobbySession::IsLoginLobbySuccess = false;
    screen->RemoveAllPopPanel();
    SocketWorker::Instance()->DisConnectAll();
    // The next start needs the same data again.
    if (!LobbySession::BackFromeBattle && !LobbySession::IsChangeAccountLogin) {
        // Bundles and flag go together: a flag left at true would promise data that has just been
        // cleared.
        ResourceLoader::SetIsReady(false);
        ResourceLoader::Instance()->ClearAllBundles();
    }
    Scene::Load(Scenes::Start);
}
