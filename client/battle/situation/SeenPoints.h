#pragma once

#include <string>

namespace qv {
struct MapObjId;
}

// The points of the situation map that the player has looked at, kept on the device. Others draw attention to
// themselves.
namespace SeenPoints {

inline constexpr const char* NpcRefresh = "P_npcRefreshPoint_"; // ids of its table
inline constexpr const char* SpecialNpc = "P_specialNpcPoint_"; // see NameOf

std::string NameOf(const qv::MapObjId& npc);
// The names, each with "|" behind it. They take the place of those before.
void Keep(const char* kind, const std::string& names);
bool Has(const char* kind, const std::string& name);

}
