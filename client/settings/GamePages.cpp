/*
 * Opens web pages in the client's web view. Addresses come from the gateways' reply or a row of
 * the config tables where these have one, and else from CommonConfig. Facebook and Discord go
 * through Visit, which also tells the lobby of a first visit.
 */
#include "client/settings/GamePages.h"

#include "client/core/CommonConfig.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/login/LogoGateway.h"
#include "client/session/player/RemindType.h"
#include "client/session/player/Reminders.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"
#include "protocol/messages/lobby/accountBind.h"

namespace {

std::string AddressOf(const char* setting)
{
    return CommonConfig::Instance().Get(setting, "");
}

// One of the addresses that a row of the client's settings names, divided by '|'.
std::string AddressIn(const char* row, size_t index, const char* otherwise)
{
    // With "a|b" in the row, index 1 gives b; with "a" alone or "a|" it falls back to the setting
    // named by otherwise, so a row may leave places empty.
    const auto addresses = config::Split(Config<TClientConfig>().Text(row, ""), '|');
    return index < addresses.size() && !addresses[index].empty() ? addresses[index] : AddressOf(otherwise);
}

// The first visit earns something.
void Visit(const std::string& address, RemindType remind, int32_t bindType)
{
    UIManager::Instance()->ShowWebView(address);
    // The reminder doubles as the sign that the visit still counts. It is cleared before the
    // request goes out, so another click sends no second one; with an empty address it stays for a
    // later visit.
    if (address.empty() || !Reminders::Has(remind)) return;
    Reminders::Set(remind, false);
    LobbyRequest<LobbyAccountBindReq>({.type = bindType, ._account = Session::CurrentAccount()});
}

}

void GamePages::ShowForum()
{
    UIManager::Instance()->ShowWebView(GatewayReply::ForumUrl.empty() ? AddressOf("websiteUrl")
                                                                      : GatewayReply::ForumUrl);
}

void GamePages::ShowTwitter()
{
    UIManager::Instance()->ShowWebView(AddressOf("twitterUrl"));
}

void GamePages::ShowTerms()
{
    UIManager::Instance()->ShowWebView(AddressOf("termsUrl"));
}

void GamePages::ShowFaceBook()
{
    const bool isTaiwanese = Localization::CurLanguage() == Language::tc;
    // The bool serves as the index: 1, the second address, for Language::tc and 0 for other
    // languages.
    Visit(AddressIn("eFacebookLikeURL", isTaiwanese, isTaiwanese ? "facebookUrlTc" : "facebookUrl"),
          RemindType::FaceBookLike, LobbyAccountBindReq::FACE_LIKE);
}

void GamePages::ShowDiscord()
{
    Visit(AddressIn("eDiscordLikeURL", 0, "discordUrl"), RemindType::DiscordLike, LobbyAccountBindReq::DISCORD);
}
