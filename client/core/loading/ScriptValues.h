#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/codec/Type.h"

struct lua_State;

// What scripts see of the client's objects. Lua is built so that its errors are exceptions.
namespace ScriptValues {

void Init(lua_State* lua);

void PushBody(lua_State* lua, const qvio::Body& body);
void PushPanel(lua_State* lua, Component& panel);
// A config table; nothing when there is none of that name.
void PushConfig(lua_State* lua, const char* file);

// A function for scripts: sends a message to the battle that the player is in, after a second argument has filled it.
int Send(lua_State* lua);

// The client's own code has run: records and lists that a script still holds may be gone, and are not to be touched.
// Bodies are the script's own.
void Expire();

}
