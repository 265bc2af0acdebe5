#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Whole numbers, floats and texts that the device keeps, by any key. What is absent, or of another kind, gives the
// caller's default. Changes are written with the next frame.
class Preferences {
public:
    static int64_t GetInt(std::string_view key, int64_t otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});
    static void SetInt(std::string_view key, int64_t value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Remove(std::string_view key);
    static void Clear();
    // At once, for the end of the client.
    static void Save();
};

// Passwords and keys: a file of their own that only its owner can read. Clearing the preferences leaves them.
class Secrets {
public:
    static std::string Get(std::string_view key);
    static void Set(std::string_view key, std::string_view value);
    static void Remove(std::string_view key);
    static void Clear();
    static void Save();
};

}
