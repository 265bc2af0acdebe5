#pragma once

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/lobby/common.h"

// Sends what the player's role asks of the lobby: LobbyRequest<LobbyRoomInfoReq>({.roomId = 5}).
template <class Message>
void LobbyRequest(typename Message::Data body = {})
{
    body.roleId = Session::RoleId();
    body._sessionId = Session::SessionId;
    SocketWorker::Instance()->SendHttpProtocol<Message>(body);
}
