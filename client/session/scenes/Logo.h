#pragma once

#include "client/session/login/LogoGateway.h"
#include "engine/object/Component.h"

#include <string>

// The start scene, first of every run and of every new start: sets the client's services up, asks the gateways and goes
// on to the lobby.
class Logo : public Component, public GatewayReply {
public:
    // The client starts anew, after a battle with what it has loaded. The start scene first shows the message; while
    // one waits to be read, no other takes its place.
    static void Reload();
    static void Reload(const std::string& title, const std::string& text, const std::string& button);

    // In pixels, as text; see GameUtils::SetCutountMode. The servers can switch it off.
    static void GetCutoutHeight(const std::string& height);

protected:
    void OnCreate() override;
    void Start() override;

private:
    Routine ProcessLogin();
    Routine ShowBox(std::string title, std::string text, std::string button);
    // The terms that the player has agreed to have changed.
    static bool HasNewPrivacyVersion();

    struct Message {
        std::string title, msg, btnName;
    };
    static Message _message; // none without a text
    Ref<LogoGateway> _gateway;
    bool _isRead = false;
};
