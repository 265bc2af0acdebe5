#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct lua_State;

// Scripts that mend the client without a new version. A script puts a function in the place of a panel's step or click,
// or of what a message's listeners do:
//
//     replace("PanelFriends", "OnAddClick", function(panel, original, event) ... end)
//     replace("LobbyFriendListRep", function(body, original) body.friends[1].online = false; original() end)
//
// It sees the panel's nodes by name, bodies and config rows by their fields, and nothing outside the client.
class HotfixScripts {
public:
    HotfixScripts();
    ~HotfixScripts();

    // Throws with the script's own message.
    void Run(const std::string& script);

private:
    lua_State* lua;
};
