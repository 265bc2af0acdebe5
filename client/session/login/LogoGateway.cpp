/*
 * Finds out from a list of gateways where to go, and turns the answer into settings for the rest
 * of the client. Query tries one address at a time, ConnectGateway posts the device and the
 * version, and Follow spreads the fields of the reply over SocketWorker, LobbySession,
 * GameSwitches and the static GatewayReply. Wait for Query before asking IsGatewayOK; after that
 * ShowNotice explains a closed service and ShowError a failure.
 */
#include "client/session/login/LogoGateway.h"

#include "client/core/ChannelManager.h"
#include "client/core/CommonConfig.h"
#include "client/core/GameSwitches.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/session/cheats/Cheater.h"
#include "client/session/login/LobbySession.h"
#include "client/ui/SessionActions.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Waiting.h"
#include "config/tables/Lists.h"
#include "engine/Log.h"
#include "engine/assets/Download.h"
#include "engine/device/Device.h"
#include "engine/text/Trim.h"

Routine LogoGateway::Query()
{
    for (const std::string& gateway : config::Split(CommonConfig::Instance().GateServerPath(), '#')) {
        if (Trim(gateway).empty()) continue;
        co_await ConnectGateway(Trim(gateway));
        // A closed service leaves no error either, so its notice ends the search too; only a
        // failure moves on to the next gateway.
        if (_error_gateway.empty()) break;
    }
    // From now on the gateways send each store's players elsewhere.
    _gateway_redirect = GameUtils::Switch("gateway_redirect", false);
}

Routine LogoGateway::ConnectGateway(std::string gateway)
{
    std::string version = CommonConfig::Instance().Version() + ".a";
    // The flag is set at the end of Query, so a switch that arrives now adds the store to the
    // version only in the next Query.
    if (_gateway_redirect) version += "." + ChannelManager::GetStoreChannel();
    const Download::Fields fields{{"id", Device::Id()}, {"ver", version}};
    Waiting waiting(UIWaitingEndType::Login, "ConnectError_GateWay");
    const auto reply = Download::PostForm(gateway, fields, {.urgent = true});
    co_await reply;
    waiting = {};
    if (reply->Error().empty()) {
        Follow(reply->Body());
    } else {
        Log::Warning("{}: {}", gateway, reply->Error());
        _error_gateway = Localization::Get("LOGO_ERR_GATEWAY");
    }
}

// An address that ends in '#' takes all switches back when a battle is reconnected.
static void TakeForum(const std::string& field)
{
    const size_t end = field.find('#');
    GatewayReply::ForumUrl = field.substr(0, end);
    // Without a '#' the switches stay as they are. Outside a battle a lone '#' at the end changes
    // nothing either.
    if (end != field.npos && (Session::Battle || end + 1 < field.size())) GameSwitches::Set(field.substr(end + 1));
}

void LogoGateway::Follow(const std::string& reply)
{
    _error_gateway.clear();
    IsGatewayStoped = false;
    const std::vector<std::string> fields = config::Split(reply, '|');
    if (fields.size() != 6) {
        _error_gateway = Localization::Get("LOGO_ERR_QUERY") + std::to_string(fields.size());
        return;
    }
    // A word may stand anywhere in the first field, so several can be combined: "notice" alone
    // closes the service, while "notice" with "login" lets the player in. With the cheat set,
    // "notice" alone is let in too, provided the port is a number.
    const auto says = [&](const char* word) { return fields[0].find(word) != std::string::npos; };
    const std::optional<int32_t> port = config::ReadInt(fields[2]);
    const bool isIgnored = Cheater::GetValue(Cheater::KEY_IGNORESERVERSTOP);
    if (says("notice") && !says("login") && !isIgnored) {
        IsGatewayStoped = true;
        _notice = fields[5];
        TakeForum(fields[4]);
    } else if ((says("login") || says("debug") || (says("notice") && isIgnored)) && port) {
        LobbySession::ShowDebugServers = says("debug") && !says("login") && !says("notice");
        SocketWorker::_ServerIP = fields[1];
        SocketWorker::_ServerPort = *port;
        AssetsUrl = fields[3];
        TakeForum(fields[4]);
    } else {
        _error_gateway = Localization::Get(says("unkown") ? "LOGO_ERR_VERSION" : "LOGO_ERR_QUERY");
    }
}

// Takes "<address>" out of the text and gives the address, which begins as told; none when there is no such link.
static std::string TakeLink(std::string& text, const std::string& beginning)
{
    std::string address;
    // Every link of the kind is cut out, though only the first is returned. After a cut the
    // position stays, since the text has moved up to it; after any other link it moves on by one,
    // so an opening bracket inside is still found.
    for (size_t from = 0; (from = text.find('<', from)) != text.npos;) {
        const size_t end = text.find('>', from);
        if (end == text.npos) break;
        const std::string link = Trim(std::string_view(text).substr(from + 1, end - from - 1));
        if (!link.starts_with(beginning) || link.find(' ') != link.npos) {
            from++;
            continue;
        }
        if (address.empty()) address = link;
        text.erase(from, end + 1 - from);
    }
    return address;
}

static void Reload()
{
    SessionActions::Current().Reload();
}

void LogoGateway::ShowNotice()
{
    // Works on a copy, so the links stay in _notice and Visit can show the box again. A page goes
    // before a store, but both are cut from the text.
    std::string text = _notice;
    const std::string page = TakeLink(text, "http://"), store = TakeLink(text, "market://");
    if (!page.empty()) {
        // The answer may come when this component is gone, hence the check of self; Reload needs
        // no component.
        const auto answer = [self = Ref(this), page](int32_t index) {
            if (index == 0) return Reload();
            if (self) self->Visit(page);
        };
        UIManager::Instance()->ShowMessageBox(Localization::Get("LOGO_NOTICE"), text, Localization::Get("LOGO_RETRY"),
                                              Localization::Get("LOGO_VISIT"), answer);
    } else if (!store.empty())
        Tell("LOGO_NOTICE", text, "LOGO_UPDATE", [self = Ref(this), store] {
            // The switch may name another address; the notice's own is the fallback.
            if (self) self->Visit(GameUtils::Switch("updateUrl", store));
        });
    else
        Tell("LOGO_NOTICE", text, "LOGO_RETRY", Reload);
}

// The notice stays: without the service there is nothing else to do.
void LogoGateway::Visit(const std::string& address)
{
    ShowNotice();
    UIManager::Instance()->ShowWebView(address);
}

void LogoGateway::ShowError()
{
    ResourceLoader::SendErrorReport(1, _error_gateway);
    Tell("ERROR", _error_gateway, "LOGO_RETRY", Reload);
}
