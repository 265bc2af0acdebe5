/*
 * Lets a developer type a lobby's address, which the device remembers for the next start. A valid
 * one closes the panel and goes to GameLobbyManager; a wrong one leaves it open with a message.
 */
#include "client/session/PanelChooseServer.h"

#include "client/core/Localization.h"
#include "client/core/ResourceLoader.h"
#include "client/core/Trim.h"
#include "client/session/GameLobbyManager.h"
#include "client/ui/UIManager.h"
#include "config/tables/Lists.h"
#include "engine/device/Preferences.h"

PANEL(PanelChooseServer, nodes(input), clicks(OnEnterClick, OnClearClick));

void PanelChooseServer::Start()
{
    input->SetText(Preferences::GetText("LastServerIP", "127.0.0.1:8000"));
    SetStart();
}

void PanelChooseServer::OnEnterClick(ui::Event&)
{
    const std::string address = input->GetText();
    const std::vector<std::string> parts = config::Split(address, ':');
    // Needs exactly two parts and a readable port: "host:8000" passes, "host" and "a:b:8000"
    // don't.
    const auto port = parts.size() == 2 ? config::ReadInt(Trim(parts[1])) : std::nullopt;
    if (!port) return UIManager::Instance()->ShowErrorMessage(Localization::Get("SERVER_ADDRESS_WRONG"));
    // Stored only after the check, so a wrong address never replaces the last good one.
    Preferences::SetText("LastServerIP", address);
    Close();
    GameLobbyManager::Instance()->RequestDataUrl(Trim(parts[0]), *port);
}

void PanelChooseServer::OnClearClick(ui::Event&)
{
    ResourceLoader::ClearCache();
    UIManager::Instance()->ShowErrorMessage(Localization::Get("SERVER_CACHE_CLEARED"));
}
