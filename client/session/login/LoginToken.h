#pragma once

#include <cstdint>
#include <optional>
#include <string>

// How the lobby and the client tell each other who logs in.
struct LoginToken {
    int64_t roleId = 0; // below 1: the account has no role yet
    int32_t userId = 0;

    // The answer to LobbyGetRoleIdReq. None when it is not one.
    static std::optional<LoginToken> Read(const std::string& base64);
    // For LobbyLoginReq; the time is in milliseconds since 1970.
    std::string Make(int64_t time) const;
};
