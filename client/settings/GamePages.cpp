#include "client/settings/GamePages.h"

#include "client/core/CommonConfig.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/session/login/AccountManager.h"
#include "client/session/player/LobbyRequest.h"
#include "client/session/scenes/GameLobbyManager.h"
#include "client/session/scenes/Logo.h"
#include "client/ui/boxes/Confirm.h"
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
    const auto addresses = config::Split(Config<TClientConfig>().Text(row, ""), '|');
    return index < addresses.size() && !addresses[index].empty() ? addresses[index] : AddressOf(otherwise);
}

void Browse(const std::string& address)
{
    if (address.empty()) return Tell("SETTINGS_NO_PAGE");
    UIManager::Instance()->ShowWebView(address);
}

void TellVisit(RemindType remind, int32_t bindType)
{
    uint8_t* waits = GameLobbyManager::RemindMap.Get(static_cast<int32_t>(remind));
    if (!waits || !*waits) return;
    *waits = false;
    LobbyRequest<LobbyAccountBindReq>({.type = bindType, ._account = AccountManager::CurrentAccount()});
}

}

void GamePages::ShowForum()
{
    Browse(Logo::ForumUrl.empty() ? AddressOf("websiteUrl") : Logo::ForumUrl);
}

void GamePages::ShowTwitter()
{
    Browse(AddressOf("twitterUrl"));
}

void GamePages::ShowTerms()
{
    Browse(AddressOf("termsUrl"));
}

void GamePages::ShowFaceBook()
{
    TellVisit(RemindType::FaceBookLike, LobbyAccountBindReq::FACE_LIKE);
    const bool isTaiwanese = Localization::CurLanguage() == Language::tc;
    Browse(AddressIn("eFacebookLikeURL", isTaiwanese, isTaiwanese ? "facebookUrlTc" : "facebookUrl"));
}

void GamePages::ShowDiscord()
{
    TellVisit(RemindType::DiscordLike, LobbyAccountBindReq::DISCORD);
    Browse(AddressIn("eDiscordLikeURL", 0, "discordUrl"));
}
