#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/codec/Type.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>

struct lua_State;

// Scripts that mend the client without a new version. A script puts a function in the place of a panel's click or step,
// or of everything that listens to a message:
//
//     replace("PanelFriends.OnAddClick", function(panel, original) panel.GCountText.text = text("FULL") end)
//     replace("PanelFriends.UpdateView", function(panel, original) original() panel.GItemList.visible = true end)
//     replace("LobbyFriendListRes", function(body, original) body.friendsList[1].online = false original() end)
//
// It reaches a panel's nodes by name, and the fields of bodies and of config rows: config("tbattlefield")[1].timeLimit.
// And it can ask the battle server, also for what no window shows, like the prizes of a camp's stages:
//
//     send("SingleBattleGainCampStagePrizeReq", function(body) body.stageId = 2 end)
//
// It opens windows that no button leads to, like the developers' console:
//
//     open("CheaterDBCommand")
//
// What is fixed in this build of the client stands in CommonConfig: CommonConfig.Version.
//
// There are no files, processes or modules for it, and one that doesn't end is stopped.
class HotfixScripts {
public:
    HotfixScripts();
    ~HotfixScripts();
    HotfixScripts(const HotfixScripts&) = delete;

    // Throws with what the script did wrong.
    void Run(const std::string& script);

    // For those who call what a script can replace: runs its function, or the original when there is none.
    using Original = std::function<void()>;
    static void Step(Component& panel, std::string_view step, const Original& original);
    static void Message(std::string_view name, const qvio::Body& body, const Original& original);

    struct Memory {
        size_t used = 0;
        bool limited = false; // while a script runs
    };

private:
    static int Replace(lua_State* lua);
    static int CallOriginal(lua_State* lua);
    static void ReplaceClick(const std::string& name);
    int FunctionFor(std::string_view name) const;
    // The function and what it gets first are on the stack.
    void Call(const Original& original);
    void Finish(int arguments);

    Memory _memory;
    lua_State* _lua;
    int _depth = 0;
    std::map<std::string, int, std::less<>> _functions; // places in Lua's registry
};
