/*
 * Sets up the client-wide services and passes the UI's requests on to the classes that fulfil
 * them. OnCreate registers the object as the SessionActions, so UI code can ask for a restart, a
 * new login or the lobby without knowing Logo or Game; OnDestroy withdraws it.
 */
#include "client/session/scenes/SessionShell.h"

#include "client/core/LogHandler.h"
#include "client/core/Manager.h"
#include "client/core/SystemInfoConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/session/guide/GuideManager.h"
#include "client/session/login/HelpManager.h"
#include "client/session/player/PanelBattleSettingManager.h"
#include "client/session/player/SessionPlayer.h"
#include "client/session/reports/Monitor.h"
#include "client/session/scenes/ClosingScript.h"
#include "client/session/scenes/Game.h"
#include "client/session/scenes/GameQuiteManager.h"
#include "client/session/scenes/Logo.h"
#include "client/ui/AudioManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/UIShell.h"
#include "protocol/codec/Text.h"

Ref<SessionShell> SessionShell::Instance()
{
    // Logo asks for the shell at each start of the scene; the static Ref is what lets later calls
    // find the one already made.
    static Ref<SessionShell> instance;
    return GameUtils::AddManager(instance);
}

void SessionShell::OnCreate()
{
    SessionActions::Set(this);
    qvio::Localization::Init(Localization::TryParse);
    SkeinManager::Init();
    SocketWorker::Instance()->Init();
    UIManager::Instance()->Init();
    UIShell::Instance();
    SystemInfoConfig::SetAutoLock(SystemInfoConfig::AutoLock());
    LogHandler::Init();
    AudioManager::Instance()->Init();
    // These four sit on the shell's own object and so share its lifetime.
    Owner().Add<GameQuiteManager>();
    Owner().Add<ClosingScript>();
    Owner().Add<SessionPlayer>();
    Owner().Add<PanelBattleSettingManager>();
    GuideManager::Instance();
    // Loader and UI needn't know the reports: Monitor hears of their steps through these two
    // signals.
    ResourceLoader::Steps().Add(this, Monitor::OnLoadingStep);
    SkeinManager::Opening().Add(this, Monitor::OnPanelOpening);
}

void SessionShell::OnDestroy()
{
    // Otherwise the UI would keep calling an object that is gone.
    SessionActions::Set(nullptr);
}

void SessionShell::Reload()
{
    Logo::Reload();
}

void SessionShell::Reload(const std::string& title, const std::string& text, const std::string& button)
{
    Logo::Reload(title, text, button);
}

Routine SessionShell::ReLogin()
{
    // It ends with the battle, whoever waits for it.
    const auto game = Game::Instance();
    return game ? game->StartRoutine(game->ReLogin()) : Routine();
}

void SessionShell::ReturnLobby()
{
    Game::ReturnLobby();
}

bool SessionShell::HasContactUs()
{
    // ShowContactUs doesn't test this itself, so the UI has to ask here first.
    return HelpManager::Instance().IsInit();
}

void SessionShell::ShowContactUs()
{
    HelpManager::Instance().ShowContactUs();
}
