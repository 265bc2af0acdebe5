#pragma once

#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>

// Marks a costly step, from here to the end of the block, for whoever measures: put the profiler's calls in here. By
// itself it records nothing, so the marks stay in a release build.
//     const ProfileScope scope("ActorManager.AddSimpleActor");
class ProfileScope {
public:
    explicit ProfileScope(std::string_view) {}
    ~ProfileScope() {}
    ProfileScope(const ProfileScope&) = delete;
    ProfileScope& operator=(const ProfileScope&) = delete;
};

std::string NameOfClass(const std::type_info& type);

// Names of steps that run once for each kind of thing: a class (const std::type_info*) or a text. Each name is put
// together only once.
template <class T>
class StaticProfKeyGen {
public:
    explicit StaticProfKeyGen(std::string_view profKeyPrefix) : _profKeyPrefix(profKeyPrefix) {}

    const std::string& getKey(const T& key)
    {
        const auto [name, isNew] = _profKeyMap.try_emplace(key);
        if (isNew) name->second = _profKeyPrefix + TextOf(key);
        return name->second;
    }

private:
    static std::string TextOf(const std::string& text) { return text; }
    static std::string TextOf(const std::type_info* type) { return NameOfClass(*type); }

    const std::string _profKeyPrefix;
    std::unordered_map<T, std::string> _profKeyMap;
};
