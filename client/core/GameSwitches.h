#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The servers steer the running client by named switches: the JSON object that the gateway sends at the start. An entry
// "CHANNEL_name" for this build's store channel wins over "name".
class GameSwitches {
public:
    // An empty text, or one that is no object, leaves no switches. Any other that is no JSON changes nothing.
    static void Set(const std::string& gameJson);
};

namespace GameUtils {

// False, and the type's zero, when there is no such switch or its value is of another type. A whole number is no float:
// the servers write 2.0. Null is an empty text. May be called on any thread.
bool TryGetValueInGameJson(std::string_view key, bool& value);
bool TryGetValueInGameJson(std::string_view key, int32_t& value);
bool TryGetValueInGameJson(std::string_view key, float& value);
bool TryGetValueInGameJson(std::string_view key, std::string& value);

// Whatever its value is.
bool HasSwitch(std::string_view key);

// The caller's own value when there is no such switch.
template <class T>
T Switch(std::string_view key, T otherwise)
{
    T value{};
    return TryGetValueInGameJson(key, value) ? value : otherwise;
}

}
