/*
 * Answers each account call with success inside the call itself, so a caller must be ready for the
 * answer before it returns.
 */
#pragma once

#include "client/session/login/IAccountChannel.h"
#include "engine/object/Component.h"

// The guest account of this device.
class DeviceAccountChannel : public engine::Component, public IAccountChannel {
public:
    void Init(Done done) override { done(true, {}); }
    void Login(LoggedIn done) override;
    void LoginOut(Done done) override { done(true, {}); }
    void ExitGame(Done done) override { done(true, {}); }
};
