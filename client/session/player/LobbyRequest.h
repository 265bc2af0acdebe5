#pragma once

#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/ui/panels/UIManager.h"
#include "protocol/messages/lobby/common.h"

#include <functional>
#include <utility>

// Sends what the player's role asks of the lobby: LobbyRequest<LobbyRoomInfoReq>({.roomId = 5}).
template <class Message>
void LobbyRequest(typename Message::Data body = {})
{
    body.roleId = Session::RoleId();
    body._sessionId = Session::SessionId;
    SocketWorker::Instance()->SendHttpProtocol<Message>(body);
}

// The same for a choice that the player takes for made: he doesn't wait, but is told when the lobby may not know it.
// Whoever can send it again hears of it, too.
template <class Message>
void LobbyChoice(typename Message::Data body, std::function<void()> unheard = {})
{
    body.roleId = Session::RoleId();
    body._sessionId = Session::SessionId;
    SocketWorker::Instance()->Ask<Message>(body, NetChannelType::Lobby, LobbyRequestRes::PROTOCOL_TYPE,
                                           [unheard = std::move(unheard)](const qvio::Body& answer) {
                                               if (answer) return;
                                               UIManager::Instance()->OnSilence(true);
                                               if (unheard) unheard();
                                           });
}
