#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/lobby/accountBind.h"

#include <functional>
#include <string>

// The makers' chat app opens the client with a link to learn who plays. It is told when the player agrees, and it
// alone: the client's setting communityApp names it.
class DeepLinkManager : public Component {
public:
    static Ref<DeepLinkManager> Instance();

    // The platform calls it with the link that opened the client. The player is asked once in the lobby.
    void OnLink(const std::string& url);
    void AskPlayer();

    // How the platform opens another app. Without it there is none.
    std::function<void(const std::string& address)> OpenApp;

private:
    void ResponseAppAuth(const LobbyCommunityAppBindGameRep::Data& reply);

    bool _isAsked = false;
};
