#pragma once

#include "client/chat/ChatChannel.h"
#include "client/chat/service/ChatService.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/role.h"

#include <set>

// Where the player may not write, and for how long: the lobby says so, and the message service.
class ChatBans : public Component {
public:
    void RequestSelectDisableChat();
    void OnBans(const std::vector<ChatService::Ban>& bans) { _forbiddenSpeakList = bans; }
    // For the player. Empty when he may write there.
    std::string TextFor(const ChannelInfoBean& channel) const;

protected:
    void OnCreate() override;

private:
    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnLobbySelectDisableChatRep(const LobbySelectDisableChatRep::Data& reply);

    std::set<ChatChannel> _muteChannel;
    int64_t _muteEnd = 0; // milliseconds since 1970 (UTC)
    Timer _clearMunt;
    std::vector<ChatService::Ban> _forbiddenSpeakList;
};
