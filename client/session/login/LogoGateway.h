#pragma once

#include "client/names.h"
#include "engine/object/Component.h"

#include <string>

// What the last gateway has told.
struct GatewayReply {
    static inline std::string AssetsUrl;
    static inline std::string ForumUrl;
};

// Asks the gateways, one after the other, where the lobby and the bundles are, and whether the service is open.
class LogoGateway : public Component, public GatewayReply {
public:
    Routine Query();
    bool IsGatewayOK() const { return _error_gateway.empty() && !IsGatewayStoped; }
    // The makers have closed the service.
    bool IsGatewayStoped = false;

    // Tells the player why it does not go on. The box leads to a new start, or to what the notice names.
    void ShowNotice();
    void ShowError();

private:
    Routine ConnectGateway(std::string gateway);
    // From now on the client goes where the gateway says, and behaves as its switches say:
    // "login|host|port|address of the bundles|address of the forum#switches|notice"
    void Follow(const std::string& reply);
    void Visit(const std::string& address);

    std::string _error_gateway; // a text, empty after success
    std::string _notice;
    bool _gateway_redirect = false;
};
