#pragma once

#include <cstdint>

// The ways to the servers. The battle's is a socket that stays open; Lobby2Battle reaches a battle from the
// lobby; the others are HTTP requests.
enum class NetChannelType : int32_t { Battle, Chat, Lobby, LobbySync, Battle2Lobby, Lobby2Battle, VideoBroadcast };
