#pragma once

#include <cstdint>
#include <string>

// The trees of the lobby.
enum class ETechTreeType : int32_t { None, Airman, Tanker, Cannoneer };

// As text keys end.
inline std::string NameOf(ETechTreeType tree)
{
    static constexpr const char* names[] = {"None", "Airman", "Tanker", "Cannoneer"};
    const auto index = static_cast<size_t>(tree);
    return index < std::size(names) ? names[index] : "";
}
