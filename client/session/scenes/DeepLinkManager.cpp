#include "client/session/scenes/DeepLinkManager.h"

#include "client/core/CommonConfig.h"
#include "client/core/Manager.h"
#include "client/core/texts/Localization.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/LobbyRequest.h"

#include <fmt/format.h>

Ref<DeepLinkManager> DeepLinkManager::Instance()
{
    static Ref<DeepLinkManager> instance;
    return GameUtils::AddManager(instance);
}

void DeepLinkManager::OnCreate()
{
    SocketWorker::AddProtListener<LobbyCommunityAppBindGameRep>(this, &DeepLinkManager::ResponseAppAuth);
}

void DeepLinkManager::OnLink(const std::string& url)
{
    isAsked = !url.empty() && OpenApp && !CommonConfig::Instance().Get("communityApp", "").empty();
    if (LobbySession::IsLoginLobbySuccess) AskPlayer();
}

void DeepLinkManager::AskPlayer()
{
    if (!std::exchange(isAsked, false)) return;
    UIManager::Instance()->ShowMessageBox(Localization::Get("NOTE"), Localization::Get("COMMUNITY_APP_ASKS"),
                                          Localization::Get("COMMUNITY_APP_ALLOW"), Localization::Get("MESSAGEBOX_NO"),
                                          [](int32_t index) {
                                              if (index == 0) LobbyRequestAndWait<LobbyCommunityAppBindGameReq>();
                                          });
}

void DeepLinkManager::ResponseAppAuth(const LobbyCommunityAppBindGameRep::Data& reply)
{
    UIManager::Instance()->EndWaiting();
    if (OpenApp)
        OpenApp(fmt::format("{}://api?token={}&roleId={}&userId={}", CommonConfig::Instance().Get("communityApp"),
                            reply._token, reply.roleId, reply.userId));
}
