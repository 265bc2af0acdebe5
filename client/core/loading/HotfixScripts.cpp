/*
 * Runs Lua scripts that can replace clicks of panels and handlers of messages while the client
 * runs. A script calls replace with a name and a function, which is kept in the Lua registry under
 * that name. Step and Message look the name up and either run the original or pass the function
 * its argument and a way to call the original. Every run of Lua code goes through Finish, which
 * limits time and memory and turns errors into exceptions. The static entry points reach the one
 * live instance through `current`.
 */
#include "client/core/loading/HotfixScripts.h"

#include "client/core/CommonConfig.h"
#include "client/core/Shell.h"
#include "client/core/loading/ScriptValues.h"
#include "client/core/network/ReplacedMessages.h"
#include "client/core/texts/Localization.h"
#include "engine/Log.h"
#include "toolkit/stage/PanelClass.h"

#include <lua.hpp>

#include <cstdlib>
#include <set>
#include <stdexcept>

namespace {

constexpr int MostInstructions = 10'000'000; // about a tenth of a second
constexpr size_t MostMemory = 64 << 20;

HotfixScripts* current = nullptr;

void* Allocate(void* owner, void* block, size_t before, size_t after)
{
    auto& memory = *static_cast<HotfixScripts::Memory*>(owner);
    // For a new block Lua passes the kind of object here instead of a size, which would spoil the
    // count.
    if (!block) before = 0;
    // Only growth is refused, as Lua relies on shrinking to succeed. With 60 MiB in use, a block
    // growing from 2 to 8 MiB would make 66 and is denied. The limit holds only inside lua_pcall:
    // a memory error outside a protected call would end the program.
    if (memory.limited && after > before && memory.used + after - before > MostMemory) return nullptr;
    memory.used = memory.used + after - before;
    if (after > 0) return std::realloc(block, after);
    std::free(block);
    return nullptr;
}

// From now on every step fails, also where the script catches its errors.
void StopEndless(lua_State* lua, lua_Debug*)
{
    lua_sethook(lua, StopEndless, LUA_MASKCOUNT, 1);
    luaL_error(lua, "the script doesn't end");
}

}

int HotfixScripts::CallOriginal(lua_State* lua)
{
    // The closure holds a pointer to a pointer, which Call sets to null when it ends. A script
    // that keeps the function and calls it later gets an error instead of a dead reference.
    const auto* original = *static_cast<const Original**>(lua_touserdata(lua, lua_upvalueindex(1)));
    if (!original) return luaL_error(lua, "the original can only be called while it is being replaced");
    std::string failure;
    current->_memory.limited = false;
    try {
        (*original)();
    } catch (const std::exception& thrown) {
        failure = thrown.what();
    }
    // Set again here because the original can itself run a replaced step, whose Finish leaves the
    // limit off.
    current->_memory.limited = true;
    ScriptValues::Expire();
    return failure.empty() ? 0 : luaL_error(lua, "%s", failure.c_str());
}

namespace {

int Text(lua_State* lua)
{
    const std::string key = luaL_checkstring(lua, 1);
    const std::string text =
        key.starts_with("##") || key.starts_with("@@") ? Localization::TryParse(key) : Localization::Get(key);
    lua_pushlstring(lua, text.data(), text.size());
    return 1;
}

int Config(lua_State* lua)
{
    ScriptValues::PushConfig(lua, luaL_checkstring(lua, 1));
    return 1;
}

int ShowDeviceUnsurpportedErrorBox(lua_State* lua)
{
    const std::string error = luaL_optstring(lua, 1, "");
    Shell::Current().ShowMessageBox(Localization::Get("WARNING"), error.empty() ? "Unknown error occured." : error,
                                    Localization::Get("OK"), [] {});
    return 0;
}

int Open(lua_State* lua)
{
    Shell::Current().OpenPanel(luaL_checkstring(lua, 1));
    return 0;
}

int Print(lua_State* lua)
{
    Log::Info("script: {}", luaL_tolstring(lua, 1, nullptr));
    return 0;
}

void AddCommonConfig(lua_State* lua)
{
    const auto get = [](const char* key) { return CommonConfig::Instance().Get(key, ""); };
    lua_newtable(lua);
    for (const auto& [name, key] : {std::pair("Version", "bundleVersion"),
                                    {"DisplayVersion", "displayVersion"},
                                    {"GateServerPath", "gateServerPath"},
                                    {"URLAssets", "urlAssets"},
                                    {"StoreChannel", "storeChannel"}}) {
        lua_pushstring(lua, get(key).c_str());
        lua_setfield(lua, -2, name);
    }
    for (const auto& [name, key] : {std::pair("BF55DEBUG", "bF55DEBUG"),
                                    {"BF55DEBUG_MACRO", ""}, // always false
                                    {"BRelease", "bRelease"},
                                    {"AssetLocal", "bAssetLocal"}}) {
        // The empty key gives false without a lookup. For the others only the exact text "True"
        // counts.
        lua_pushboolean(lua, *key && get(key) == "True");
        lua_setfield(lua, -2, name);
    }
    lua_setglobal(lua, "CommonConfig");
}

}

HotfixScripts::HotfixScripts() : _lua(lua_newstate(Allocate, &_memory))
{
    if (!_lua) throw std::runtime_error("no memory for scripts");
    constexpr luaL_Reg libraries[] = {{"_G", luaopen_base},
                                      {LUA_STRLIBNAME, luaopen_string},
                                      {LUA_TABLIBNAME, luaopen_table},
                                      {LUA_MATHLIBNAME, luaopen_math},
                                      {LUA_UTF8LIBNAME, luaopen_utf8}};
    for (const luaL_Reg& library : libraries) {
        // Leaves the library on the stack besides making it a global, hence the pop. Libraries
        // that aren't listed, such as io and os, don't exist for scripts.
        luaL_requiref(_lua, library.name, library.func, 1);
        lua_pop(_lua, 1);
    }
    // They read files, and code that isn't text.
    for (const char* name : {"dofile", "loadfile", "load"}) {
        lua_pushnil(_lua);
        lua_setglobal(_lua, name);
    }
    lua_register(_lua, "replace", Replace);
    lua_register(_lua, "send", ScriptValues::Send);
    lua_register(_lua, "open", Open);
    lua_register(_lua, "text", Text);
    lua_register(_lua, "config", Config);
    // Has to come after the base library, whose own print it replaces.
    lua_register(_lua, "print", Print);
    lua_register(_lua, "ShowDeviceUnsurpportedErrorBox", ShowDeviceUnsurpportedErrorBox);
    AddCommonConfig(_lua);
    ScriptValues::Init(_lua);
    current = this;
    ReplacedMessages::HandOut = Message;
}

HotfixScripts::~HotfixScripts()
{
    // Clicks stay wrapped after this object is gone. Step then finds null and calls the original.
    current = nullptr;
    lua_close(_lua);
}

void HotfixScripts::Run(const std::string& script)
{
    // The mode "t" accepts source text only. This step just compiles and leaves the chunk on the
    // stack, where Finish expects it.
    if (luaL_loadbufferx(_lua, script.data(), script.size(), "chunk", "t") != LUA_OK) {
        const std::string failure = lua_tostring(_lua, -1);
        lua_pop(_lua, 1);
        throw std::runtime_error(failure);
    }
    Finish(0);
}

void HotfixScripts::Finish(int arguments)
{
    // Only the outermost run sets the limit, so nested runs share one budget and can't renew it.
    // It is also the only one to lift it.
    if (_depth++ == 0) lua_sethook(_lua, StopEndless, LUA_MASKCOUNT, MostInstructions);
    _memory.limited = true;
    const int result = lua_pcall(_lua, arguments, 0, 0);
    _memory.limited = false;
    if (--_depth == 0) lua_sethook(_lua, nullptr, 0, 0);
    ScriptValues::Expire();
    if (result == LUA_OK) return;
    const char* message = lua_tostring(_lua, -1);
    // A script can raise a table or nil, for which lua_tostring gives null. The text is copied
    // before the pop, after which Lua may free it.
    const std::string failure = message ? message : "a script failed without a message";
    lua_pop(_lua, 1);
    throw std::runtime_error(failure);
}

int HotfixScripts::Replace(lua_State* lua)
{
    const std::string name = luaL_checkstring(lua, 1);
    luaL_checktype(lua, 2, LUA_TFUNCTION);
    // Names of messages pass through here unchanged, as they match no click; Message finds them in
    // _functions.
    ReplaceClick(name);
    lua_pushvalue(lua, 2);
    current->_functions[name] = luaL_ref(lua, LUA_REGISTRYINDEX);
    return 0;
}

// Clicks are called through their panel's class, so that is where a script gets hold of them.
void HotfixScripts::ReplaceClick(const std::string& name)
{
    // Outlives the scripts, as the wrapped clicks do. A click wrapped twice would run the function
    // again when the script calls the original.
    static std::set<std::string> replaced;
    const size_t dot = name.find('.');
    if (dot == name.npos || replaced.contains(name)) return;
    for (const auto& panel : ui::PanelClass::All())
        for (auto& click : panel->clicks) {
            // "Shop.Buy" means the click Buy of the panel Shop. A name that matches nothing isn't
            // noted, so a later replace looks for it again.
            if (panel->name != name.substr(0, dot) || click.name != name.substr(dot + 1)) continue;
            replaced.insert(name);
            click.call = [original = click.call, step = click.name](Component& panel, ui::Event& event) {
                Step(panel, step, [&] { original(panel, event); });
            };
        }
}

int HotfixScripts::FunctionFor(std::string_view name) const
{
    const auto found = _functions.find(name);
    return found == _functions.end() ? LUA_NOREF : found->second;
}

void HotfixScripts::Step(Component& panel, std::string_view step, const Original& original)
{
    if (!current || current->_functions.empty()) return original();
    const auto* type = ui::PanelClass::Of(typeid(panel));
    const int function = type ? current->FunctionFor(type->name + "." + std::string(step)) : LUA_NOREF;
    if (function == LUA_NOREF) return original();
    // The function goes on the stack first, then the panel; Call adds the second argument.
    lua_rawgeti(current->_lua, LUA_REGISTRYINDEX, function);
    ScriptValues::PushPanel(current->_lua, panel);
    current->Call(original);
}

void HotfixScripts::Message(std::string_view name, const qvio::Body& body, const Original& original)
{
    const int function = current ? current->FunctionFor(name) : LUA_NOREF;
    if (function == LUA_NOREF) return original();
    lua_rawgeti(current->_lua, LUA_REGISTRYINDEX, function);
    ScriptValues::PushBody(current->_lua, body);
    current->Call(original);
}

void HotfixScripts::Call(const Original& original)
{
    auto** place = static_cast<const Original**>(lua_newuserdatauv(_lua, sizeof(const Original*), 0));
    *place = &original;
    lua_pushvalue(_lua, -1);
    const int kept = luaL_ref(_lua, LUA_REGISTRYINDEX); // so that `place` stays, whatever the script drops
    // Takes the userdata off the stack as its upvalue and leaves the closure as second argument,
    // so that Finish finds the function and two arguments.
    lua_pushcclosure(_lua, CallOriginal, 1);
    // Its destructor also runs when Finish throws, so the pointer never outlasts the original. The
    // original runs only if the script calls it.
    const struct End {
        lua_State* lua;
        const Original** place;
        int kept;
        ~End()
        {
            *place = nullptr;
            luaL_unref(lua, LUA_REGISTRYINDEX, kept);
        }
    } end{_lua, place, kept};
    Finish(2);
}
