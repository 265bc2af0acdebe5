/*
 * Lets the player type a lobby address or pick one from the config; both ways end in Connect,
 * which hands host and port to LobbySession::RequestDataUrl.
 */
#include "client/session/login/PanelChooseServer.h"

#include "client/core/CommonConfig.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/session/login/LobbySession.h"
#include "config/tables/Lists.h"
#include "engine/device/Preferences.h"
#include "engine/text/Trim.h"

PANEL(PanelChooseServer, nodes(input, list), clicks(OnEnterClick, OnClearClick));

void PanelChooseServer::Start()
{
    input->SetText(Preferences::GetText("LastServerIP", "127.0.0.1:8000"));
    // "name@host:8000" becomes an item, and a click uses what follows the first '@'. Entries
    // without one are left out.
    for (const std::string_view server : config::Split(CommonConfig::Instance().Get("lobbyServers", ""), '#'))
        if (server.find('@') != server.npos) list->AddItem()->SetText(Trim(server));
    Panel->GetController("Servers")->SetSelectedIndex(list->CountChildren() > 0);
    list->onItemClick.Add(this, [this](ui::Event& event) {
        const std::string server = event.origin->GetText();
        Connect(server.substr(server.find('@') + 1));
    });
    SetStart();
}

void PanelChooseServer::OnEnterClick(ui::Event&)
{
    // Only a typed address is remembered, just as it was typed, before Connect looks at it.
    Preferences::SetText("LastServerIP", input->GetText());
    Connect(input->GetText());
}

void PanelChooseServer::Connect(const std::string& address)
{
    const std::vector<std::string> parts = config::Split(address, ':');
    const auto port = parts.size() == 2 ? config::ReadInt(Trim(parts[1])) : std::nullopt;
    // Only "host:port" with a number as the port goes on; otherwise the panel stays open for
    // another try.
    if (!port) return;
    Close();
    LobbySession::RequestDataUrl(Trim(parts[0]), *port);
}

void PanelChooseServer::OnClearClick(ui::Event&)
{
    ResourceLoader::ClearCache();
}
