/*
 * Lets Lua scripts read and fill messages, read config tables and work with the nodes of panels.
 * Each object goes to Lua as a userdata holding a small C++ struct, and its metatable, registered
 * by Init before anything is pushed, leads back to the functions here. Fields and elements are
 * found by name, key or index through the type descriptions of qvio: simple values are copied to
 * Lua, while records and lists become further Values pointing into the same memory. Such pointers
 * are good until Expire moves the shared counter on; only a message's own body outlives that.
 */
#include "client/core/loading/ScriptValues.h"

#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "protocol/codec/Registry.h"
#include "toolkit/stage/PanelClass.h"

#include <lua.hpp>

#include <algorithm>
#include <new>

using qvio::Collection;
using qvio::Kind;
using qvio::Type;

namespace {

// The current age of borrowed pointers. Each Value notes it when made, and Expire raises it, which
// outdates them all at once without having to find them.
uint64_t now = 0;

// A record, or a list of something.
struct Value {
    // Set for a record, whose fields are looked up in it. Where a collection is set, that one
    // decides how the Value behaves.
    const Type* type = nullptr;
    const Collection* collection = nullptr;
    // Points into memory that the Value does not own by itself; only the body, when there is one,
    // keeps it alive.
    void* object = nullptr;
    qvio::Body body; // that it is part of; none for config
    uint64_t seen = now;

    // A Value is good in the age it was made in, or for as long as it is the body itself. A part
    // of a body made at age 7 is refused at age 8 although the body still lives, since a list may
    // have moved its elements meanwhile.
    bool IsThere() const { return seen == now || (body && object == body.Get()); }
};

struct Panel {
    Ref<Component> panel;
    const ui::PanelClass* type;
};

// The name under which a type's metatable is registered. A new type needs its own specialisation
// here and an AddKind call in Init, as the general one is null.
template <class T>
constexpr const char* MetaName = nullptr;
template <>
constexpr const char* MetaName<Value> = "value";
template <>
constexpr const char* MetaName<Panel> = "panel";
template <>
constexpr const char* MetaName<Ref<ui::Node>> = "node";

// Builds the object in memory that Lua owns and frees. Lua knows nothing of destructors, so the
// metatable must be set for Collect to run when the object is dropped.
template <class T>
void Push(lua_State* lua, T value)
{
    new (lua_newuserdatauv(lua, sizeof(T), 0)) T(std::move(value));
    luaL_setmetatable(lua, MetaName<T>);
}

// Slot 1 is the object itself in every metamethod. Anything of another kind raises a script error,
// so the cast below only sees a T.
template <class T>
T& To(lua_State* lua)
{
    return *static_cast<T*>(luaL_checkudata(lua, 1, MetaName<T>));
}

// Ends the object's life, which lets go of the body or reference it holds; Lua frees the memory
// itself afterwards.
template <class T>
int Collect(lua_State* lua)
{
    To<T>(lua).~T();
    return 0;
}

// Reading, writing, counting and looping all come through here before they touch the object, so a
// stale pointer ends in a script error instead of a read of freed memory. A new function for
// Values must do the same.
Value& ThereValue(lua_State* lua)
{
    Value& value = To<Value>(lua);
    if (!value.IsThere()) luaL_error(lua, "this part of a message or table is gone: ask for it again");
    return value;
}

// The kind must match what really lies at the address, since each case casts without a check.
void PushElement(lua_State* lua, const Value& parent, Kind kind, const Type* type, const Collection* collection,
                 void* at)
{
    switch (kind) {
    case Kind::Bool:
        lua_pushboolean(lua, *static_cast<bool*>(at));
        return;
    case Kind::Byte:
        lua_pushinteger(lua, *static_cast<uint8_t*>(at));
        return;
    case Kind::Short:
        lua_pushinteger(lua, *static_cast<int16_t*>(at));
        return;
    case Kind::Int:
        lua_pushinteger(lua, *static_cast<int32_t*>(at));
        return;
    case Kind::Long:
        lua_pushinteger(lua, *static_cast<int64_t*>(at));
        return;
    case Kind::Float:
        lua_pushnumber(lua, *static_cast<float*>(at));
        return;
    case Kind::Double:
        lua_pushnumber(lua, *static_cast<double*>(at));
        return;
    case Kind::Text: {
        const auto& text = *static_cast<std::string*>(at);
        // The length is passed along, so a text with zero bytes in it arrives complete.
        lua_pushlstring(lua, text.data(), text.size());
        return;
    }
    case Kind::Bytes: {
        const auto bytes = static_cast<qvio::Octets*>(at)->View();
        lua_pushlstring(lua, reinterpret_cast<const char*>(bytes.data()), bytes.size());
        return;
    }
    default:
        // Records and lists are not copied: a script that sets a field of the result changes the
        // message it came from. The parent's body goes along, so parts of a config stay without
        // one and can't be written.
        Push(lua, Value{type, collection, at, parent.body});
    }
}

// For elements of lists and maps. A null address means that there is no such element and becomes
// nil.
void PushElement(lua_State* lua, const Value& list, void* at)
{
    at ? PushElement(lua, list, list.collection->element, list.collection->record, nullptr, at) : lua_pushnil(lua);
}

// The map reads the key through an untyped pointer, so the key must first have exactly the map's
// own integer type.
template <class T>
void* FindNumber(lua_State* lua, const Value& map)
{
    const T key = static_cast<T>(luaL_checkinteger(lua, 2));
    return map.collection->find(map.object, &key);
}

// Only whole numbers and texts can be looked up. For other keys an error is raised; the return
// after it is never reached.
void* FindKey(lua_State* lua, const Value& map)
{
    switch (map.collection->key) {
    case Kind::Byte:
        return FindNumber<uint8_t>(lua, map);
    case Kind::Short:
        return FindNumber<int16_t>(lua, map);
    case Kind::Int:
        return FindNumber<int32_t>(lua, map);
    case Kind::Long:
        return FindNumber<int64_t>(lua, map);
    case Kind::Text: {
        const std::string key = luaL_checkstring(lua, 2);
        return map.collection->find(map.object, &key);
    }
    default:
        luaL_error(lua, "this map is only for pairs()");
        return nullptr;
    }
}

// A misspelt field raises an error instead of reading as nil. A Value without a record type has no
// fields at all.
const qvio::Field& CheckField(lua_State* lua, const Value& record)
{
    const char* name = luaL_checkstring(lua, 2);
    const qvio::Field* field = record.type ? record.type->Find(name) : nullptr;
    if (!field) luaL_error(lua, "there is no field %s", name);
    return *field;
}

// Without a collection the key is a field name; a collection with a find function is a map; the
// rest are lists. A missing key or index gives nil, but an unknown field is an error.
int GetValue(lua_State* lua)
{
    const Value& value = ThereValue(lua);
    if (!value.collection) {
        const qvio::Field& field = CheckField(lua, value);
        PushElement(lua, value, field.kind, field.record, field.collection, field.In(value.object));
    } else if (value.collection->find) {
        PushElement(lua, value, FindKey(lua, value));
    } else {
        const lua_Integer index = luaL_checkinteger(lua, 2);
        // Scripts count from 1 and collections from 0: in a list of three, index 3 reads element
        // 2, while 0 and 4 give nil.
        const bool isThere = index > 0 && index <= value.collection->size(value.object);
        PushElement(lua, value,
                    isThere ? value.collection->at(value.object, static_cast<uint32_t>(index - 1)) : nullptr);
    }
    return 1;
}

int SetValue(lua_State* lua)
{
    const Value& value = ThereValue(lua);
    // Config has no body and is therefore read-only. Lists and maps take no assignments either,
    // though the fields of a message's records inside them do.
    if (!value.body || value.collection) return luaL_error(lua, "only fields of messages can be set");
    const qvio::Field& field = CheckField(lua, value);
    void* at = field.In(value.object);
    switch (field.kind) {
    // Follows Lua's idea of truth: nil and false give false, all else gives true, even 0.
    case Kind::Bool:
        *static_cast<bool*>(at) = lua_toboolean(lua, 3);
        break;
    case Kind::Byte:
        *static_cast<uint8_t*>(at) = static_cast<uint8_t>(luaL_checkinteger(lua, 3));
        break;
    case Kind::Short:
        *static_cast<int16_t*>(at) = static_cast<int16_t>(luaL_checkinteger(lua, 3));
        break;
    case Kind::Int:
        *static_cast<int32_t*>(at) = static_cast<int32_t>(luaL_checkinteger(lua, 3));
        break;
    case Kind::Long:
        *static_cast<int64_t*>(at) = luaL_checkinteger(lua, 3);
        break;
    case Kind::Float:
        *static_cast<float*>(at) = static_cast<float>(luaL_checknumber(lua, 3));
        break;
    case Kind::Double:
        *static_cast<double*>(at) = luaL_checknumber(lua, 3);
        break;
    case Kind::Text:
        *static_cast<std::string*>(at) = luaL_checkstring(lua, 3);
        break;
    // Bytes, records and lists end here. A nested record is filled field by field after it has
    // been read.
    default:
        return luaL_error(lua, "%s can't be set as a whole", field.name);
    }
    return 0;
}

// Answers the # operator; a record counts as 0.
int CountValue(lua_State* lua)
{
    const Value& value = ThereValue(lua);
    lua_pushinteger(lua, value.collection ? value.collection->size(value.object) : 0);
    return 1;
}

// One step of a pairs() loop. The position is kept in the closure, so the key that Lua hands back
// is ignored, and the size is read anew at each step.
int NextOfValue(lua_State* lua)
{
    const Value& value = ThereValue(lua);
    const uint32_t index = static_cast<uint32_t>(lua_tointeger(lua, lua_upvalueindex(1)));
    // Returning nothing ends the loop. A record has no collection, so a loop over it ends at once.
    if (!value.collection || index >= value.collection->size(value.object)) return 0;
    lua_pushinteger(lua, index + 1);
    // Moves the closure on to the next position. The number stays on the stack as the key of a
    // list, and is popped below when the map has keys of its own.
    lua_copy(lua, -1, lua_upvalueindex(1));
    if (value.collection->keyAt) {
        void* key = const_cast<void*>(value.collection->keyAt(value.object, index));
        lua_pop(lua, 1);
        // A record as key is replaced by its position, so the first pair of such a map has key 1.
        // That number can't be used for a lookup, which FindKey refuses for these maps.
        if (value.collection->key == Kind::Record)
            lua_pushinteger(lua, index + 1);
        else
            PushElement(lua, value, value.collection->key, nullptr, nullptr, key);
    }
    PushElement(lua, value, value.collection->at(value.object, index));
    return 2;
}

// Each call makes a new closure that starts at 0, so nested loops over one list don't disturb each
// other. The check up front reports a stale Value at pairs() itself.
int PairsOfValue(lua_State* lua)
{
    ThereValue(lua);
    lua_pushinteger(lua, 0);
    lua_pushcclosure(lua, NextOfValue, 1);
    lua_pushvalue(lua, 1);
    return 2;
}

// Nodes are reached by name through the panel's class, and an unknown name is an error that tells
// the class too.
int GetNodeOfPanel(lua_State* lua)
{
    const Panel& panel = To<Panel>(lua);
    const char* name = luaL_checkstring(lua, 2);
    const auto* field = panel.type->FindNode(name);
    if (!field) return luaL_error(lua, "%s has no node %s", panel.type->name.c_str(), name);
    Push(lua, field->get(*panel.panel));
    return 1;
}

struct Flag {
    std::string_view name;
    bool (ui::Node::*get)() const;
    void (ui::Node::*set)(bool);
};
// GetOfNode and SetOfNode both search this table, so one new row makes a flag readable and
// writable.
constexpr Flag Flags[] = {
    {"visible", &ui::Node::IsVisible, &ui::Node::SetVisible},
    {"touchable", &ui::Node::IsTouchable, &ui::Node::SetTouchable},
    {"enabled", &ui::Node::IsEnabled, &ui::Node::SetEnabled},
    {"grey", &ui::Node::IsGrey, &ui::Node::SetGrey},
};

int GetOfNode(lua_State* lua)
{
    const ui::Node& node = *To<Ref<ui::Node>>(lua);
    const std::string_view name = luaL_checkstring(lua, 2);
    for (const Flag& flag : Flags)
        if (flag.name == name) {
            lua_pushboolean(lua, (node.*flag.get)());
            return 1;
        }
    // The view points at a string that Lua ends with a zero and keeps while it is on the stack, so
    // data() can serve as a C string.
    if (name != "text" && name != "icon") return luaL_error(lua, "a node has no %s", name.data());
    const std::string text = name == "text" ? node.GetText() : node.GetIcon();
    lua_pushlstring(lua, text.data(), text.size());
    return 1;
}

// Flags take any Lua value by its truth; text and icon need a string or a number.
int SetOfNode(lua_State* lua)
{
    ui::Node& node = *To<Ref<ui::Node>>(lua);
    const std::string_view name = luaL_checkstring(lua, 2);
    for (const Flag& flag : Flags)
        if (flag.name == name) {
            (node.*flag.set)(lua_toboolean(lua, 3));
            return 0;
        }
    if (name == "text")
        node.SetText(luaL_checkstring(lua, 3));
    else if (name == "icon")
        node.SetIcon(luaL_checkstring(lua, 3));
    else
        return luaL_error(lua, "a node has no %s", name.data());
    return 0;
}

// A failure of the client's code becomes one of the script, with its message.
template <lua_CFunction Function>
int Guarded(lua_State* lua)
{
    // The message is copied because the exception is gone once its handler ends, and the Lua error
    // is raised only after that.
    std::string failure;
    try {
        // Lua's own errors are not derived from std::exception, so they pass through the handler
        // unchanged.
        return Function(lua);
    } catch (const std::exception& thrown) {
        failure = thrown.what();
    }
    return luaL_error(lua, "%s", failure.c_str());
}

// Looks the message up by name, lets the script fill it and sends it on the battle channel.
int SendRequest(lua_State* lua)
{
    constexpr int32_t BattleServer = 0x0B, MapServer = 0x0C;
    const std::string_view name = luaL_checkstring(lua, 1);
    const auto messages = qvio::ProtocolConfig::LoadPrococols();
    const auto message = std::ranges::find_if(messages, [&](const qvio::ProtocolItem& each) {
        // The upper 16 bits of an id name the server: 0x000B0005 gives 0x0B, the battle server. A
        // message of the same name for another server is passed over.
        const int32_t server = each._id >> 16;
        return (server == BattleServer || server == MapServer) && name == each._name;
    });
    if (message == messages.end()) return luaL_error(lua, "a battle takes no %s", name.data());
    const qvio::Body body(*message->_p, message->_p->make(false));
    if (!lua_isnoneornil(lua, 2)) {
        lua_pushvalue(lua, 2);
        ScriptValues::PushBody(lua, body);
        // An error in the script's function leaves from here, and then nothing is sent.
        lua_call(lua, 1, 0);
    }
    SocketWorker::Instance()->Send(NetChannelType::Battle, message->_id, *message->_p, body.Get());
    return 0;
}

// With __metatable set to false, getmetatable shows scripts only that value and setmetatable
// fails, so they can't call __gc by hand and have an object destroyed twice.
void AddKind(lua_State* lua, const char* name, const luaL_Reg* functions)
{
    luaL_newmetatable(lua, name);
    luaL_setfuncs(lua, functions, 0);
    lua_pushboolean(lua, false);
    lua_setfield(lua, -2, "__metatable");
    lua_pop(lua, 1);
}

}

void ScriptValues::Init(lua_State* lua)
{
    // The empty entry at the end of each table is what stops luaL_setfuncs.
    static constexpr luaL_Reg value[] = {{"__gc", Collect<Value>}, {"__index", GetValue},     {"__newindex", SetValue},
                                         {"__len", CountValue},    {"__pairs", PairsOfValue}, {}};
    static constexpr luaL_Reg panel[] = {{"__gc", Collect<Panel>}, {"__index", Guarded<GetNodeOfPanel>}, {}};
    static constexpr luaL_Reg node[] = {
        {"__gc", Collect<Ref<ui::Node>>}, {"__index", Guarded<GetOfNode>}, {"__newindex", Guarded<SetOfNode>}, {}};
    AddKind(lua, MetaName<Value>, value);
    AddKind(lua, MetaName<Panel>, panel);
    AddKind(lua, MetaName<Ref<ui::Node>>, node);
}

// The Value shares the body, so a script may keep the message past Expire.
void ScriptValues::PushBody(lua_State* lua, const qvio::Body& body)
{
    Push(lua, Value{&body.GetType(), nullptr, body.Get(), body});
}

// typeid looks at the actual object, so a script gets the nodes of the concrete panel behind the
// reference.
void ScriptValues::PushPanel(lua_State* lua, Component& panel)
{
    Push(lua, Panel{&panel, ui::PanelClass::Of(typeid(panel))});
}

// A table with a _data field is handed over as that collection, so scripts index the rows
// directly; others come as a record. With no body, either one is stale after the next Expire and
// must be asked for again.
void ScriptValues::PushConfig(lua_State* lua, const char* file)
{
    const ConfigSets* config = ConfigSets::Current();
    const Type* type = nullptr;
    void* table = config ? const_cast<void*>(config->Find(file, type)) : nullptr;
    const qvio::Field* rows = table ? type->Find("_data") : nullptr;
    if (rows)
        Push(lua, Value{nullptr, rows->collection, rows->In(table), {}});
    else if (table)
        Push(lua, Value{type, nullptr, table, {}});
    else
        lua_pushnil(lua);
}

// The guard turns exceptions from the lookup or the sending into script errors.
int ScriptValues::Send(lua_State* lua)
{
    return Guarded<SendRequest>(lua);
}

void ScriptValues::Expire()
{
    ++now;
}
