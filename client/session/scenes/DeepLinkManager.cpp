#include "client/session/scenes/DeepLinkManager.h"

#include "client/core/CommonConfig.h"
#include "client/core/Manager.h"
#include "client/core/texts/Localization.h"
#include "client/session/login/LobbySession.h"
#include "client/ui/waiting/Ask.h"

#include <fmt/format.h>

Ref<DeepLinkManager> DeepLinkManager::Instance()
{
    static Ref<DeepLinkManager> instance;
    return GameUtils::AddManager(instance);
}

void DeepLinkManager::OnLink(const std::string& url)
{
    _isAsked = !url.empty() && OpenApp && !CommonConfig::Instance().Get("communityApp", "").empty();
    if (LobbySession::IsLoginLobbySuccess) AskPlayer();
}

void DeepLinkManager::AskPlayer()
{
    if (!std::exchange(_isAsked, false)) return;
    UIManager::Instance()->ShowMessageBox(Localization::Get("NOTE"), Localization::Get("COMMUNITY_APP_ASKS"),
                                          Localization::Get("COMMUNITY_APP_ALLOW"), Localization::Get("MESSAGEBOX_NO"),
                                          [](int32_t index) {
                                              if (index == 0)
                                                  Ask<LobbyCommunityAppBindGameReq, LobbyCommunityAppBindGameRep>(
                                                      Instance().Get(), {}, &DeepLinkManager::ResponseAppAuth);
                                          });
}

void DeepLinkManager::ResponseAppAuth(const LobbyCommunityAppBindGameRep::Data& reply)
{
    if (OpenApp)
        OpenApp(fmt::format("{}://api?token={}&roleId={}&userId={}", CommonConfig::Instance().Get("communityApp"),
                            reply._token, reply.roleId, reply.userId));
}
