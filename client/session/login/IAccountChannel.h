#pragma once

#include <functional>
#include <string>

// Where a player's account comes from: the device, a store, the makers' own service. It is a component that the build
// names by its class. Each call answers once.
class IAccountChannel {
public:
    virtual ~IAccountChannel() = default;

    using Done = std::function<void(bool success, const std::string& message)>;
    // The account id begins with the letters that tell its kind: "D@". The name becomes that of a new role; without one
    // the lobby finds one.
    using LoggedIn = std::function<void(bool success, const std::string& nickName, const std::string& accountId)>;

    virtual void Init(Done done) = 0;
    virtual void Login(LoggedIn done) = 0;
    virtual void LoginOut(Done done) = 0;
    virtual void ExitGame(Done done) = 0;
};

// One that wants to know when the lobby's login has succeeded.
class IHMSChannel {
public:
    virtual ~IHMSChannel() = default;
    virtual void LobbyLoginSucess() = 0;
};

// One whose platform has a menu of its own.
class IQZChannel {
public:
    virtual ~IQZChannel() = default;
    virtual void OpenMenu() = 0;
};
