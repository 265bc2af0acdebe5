#pragma once

#include <functional>

// What a feature does after each login to the lobby. It says so beside its class:
//
//     static const AfterLogin friends([] { FriendsManager::Instance()->RequestFriendList(); });
class AfterLogin {
public:
    explicit AfterLogin(std::function<void()> step);
    static void Run();
};
