/*
 * Remembers that a link has opened the client until the lobby login has succeeded, then asks the
 * player and hands the lobby's reply to the other app.
 */
#include "client/session/scenes/DeepLinkManager.h"

#include "client/core/CommonConfig.h"
#include "client/core/Manager.h"
#include "client/core/texts/Localization.h"
#include "client/session/login/LobbySession.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/format.h>

Ref<DeepLinkManager> DeepLinkManager::Instance()
{
    static Ref<DeepLinkManager> instance;
    return GameUtils::AddManager(instance);
}

void DeepLinkManager::OnLink(const std::string& url)
{
    // The link's content isn't read, just whether there is any. If OpenApp or the setting is
    // missing, the flag is cleared and AskPlayer stays silent.
    _isAsked = !url.empty() && OpenApp && !CommonConfig::Instance().Get("communityApp", "").empty();
    if (LobbySession::IsLoginLobbySuccess) AskPlayer();
}

void DeepLinkManager::AskPlayer()
{
    // Cleared before the box opens, so a second call doesn't ask again.
    if (!std::exchange(_isAsked, false)) return;
    Confirm(this, "NOTE", Localization::Get("COMMUNITY_APP_ASKS"),
            [this] {
                Ask<LobbyCommunityAppBindGameReq, LobbyCommunityAppBindGameRep>(this, {},
                                                                                &DeepLinkManager::ResponseAppAuth);
            },
            {"COMMUNITY_APP_ALLOW", "MESSAGEBOX_NO"});
}

void DeepLinkManager::ResponseAppAuth(const LobbyCommunityAppBindGameRep::Data& reply)
{
    // The setting serves as the scheme of the address.
    if (OpenApp)
        OpenApp(fmt::format("{}://api?token={}&roleId={}&userId={}", CommonConfig::Instance().Get("communityApp"),
                            reply._token, reply.roleId, reply.userId));
}
