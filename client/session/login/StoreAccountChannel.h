/*
 * Gives the login panels channels that answer at once, within the call, with no service behind
 * them. Set-up, logout and exit report success, and a login ends in the refusal of
 * StoreAccountChannel::Login. The derived classes supply the service's name, and the one for
 * Corvane also leads its email calls to that refusal.
 */
#pragma once

#include "client/session/login/IAccountChannel.h"
#include "client/session/login/ICorvaneChannel.h"
#include "engine/object/Component.h"

// Accounts of a service that this device does not have. A build for a device that does brings its own class of the same
// name.
class StoreAccountChannel : public engine::Component, public IAccountChannel {
public:
    void Init(Done done) override { done(true, {}); }
    void Login(LoggedIn done) override;
    void LoginOut(Done done) override { done(true, {}); }
    void ExitGame(Done done) override { done(true, {}); }

protected:
    explicit StoreAccountChannel(const char* service) : _service(service) {}

private:
    // Not a copy: the text must outlive the channel, as the literals below do.
    const char* _service;
};

class GooglePlayAccountChannel : public StoreAccountChannel {
public:
    GooglePlayAccountChannel() : StoreAccountChannel("Google Play") {}
};

class FacebookAccountChannel : public StoreAccountChannel {
public:
    FacebookAccountChannel() : StoreAccountChannel("Facebook") {}
};

class AppleAccountChannel : public StoreAccountChannel {
public:
    AppleAccountChannel() : StoreAccountChannel("Apple") {}
};

class CorvaneAccountChannel : public StoreAccountChannel, public ICorvaneChannel {
public:
    CorvaneAccountChannel() : StoreAccountChannel("Corvane") {}
    void RegisterEmail(const std::string&, const std::string&, const std::string&, Answered done) override
    {
        Login(std::move(done));
    }
    void LoginByEmail(const std::string&, const std::string&, Answered done) override { Login(std::move(done)); }
    void ForgetPwd() override
    {
        // There is nobody to answer, but the message is still shown.
        Login([](bool, const std::string&, const std::string&) {});
    }
    // No message here, as the panel tells of a failed resend itself.
    void ReSendMail(const std::string&, std::function<void(bool success)> done) override { done(false); }
};
