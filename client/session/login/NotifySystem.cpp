/*
 * Gives out the shared push service and tells the lobby the device's token together with the
 * number for its store.
 */
#include "client/session/login/NotifySystem.h"

#include "client/core/ChannelManager.h"
#include "client/core/Provided.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "protocol/messages/lobby/push.h"

NotifySystem& NotifySystem::Instance()
{
    return Provided<NotifySystem>::Get();
}

void NotifySystem::Set(NotifySystem* service)
{
    Provided<NotifySystem>::Set(service);
}

void NotifySystem::RefreshDeviceToken() const
{
    const std::string token = DeviceToken();
    // Without a token or a login nothing is sent; OnLobbyLoginRep calls this again after a full
    // login.
    if (token.empty() || !Session::IsLogined()) return;
    SocketWorker::Instance()->SendHttpProtocol<DeviceIsReceiveOfflinePush>(
        {.roleId = Session::RoleId(), ._token = token, .channel = MobileSystem()});
}

int32_t NotifySystem::MobileSystem()
{
    // The first match decides, and 2 stands for a store that none of these checks knows.
    if (ChannelManager::GetIsHuaiwei()) return 3;
    if (ChannelManager::GetIsOppo()) return 4;
    if (ChannelManager::GetIsCorvane()) return 5;
    return ChannelManager::GetIsLunsha() ? 6 : 2;
}
