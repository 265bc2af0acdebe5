/*
 * Keeps the switches that the gateway sends as JSON and answers lookups by key and type, with a
 * value for the client's own channel going before the general one. Set builds a new Switches and
 * swaps the shared pointer under a lock, so a reader's copy of the pointer stays whole meanwhile.
 * Lookups go through one cache for each value type, which is emptied when it meets a higher
 * version.
 */
#include "client/core/GameSwitches.h"

#include "client/core/CommonConfig.h"
#include "engine/Log.h"

#include <nlohmann/json.hpp>

#include <memory>
#include <mutex>

using engine::Log;
using nlohmann::json;

namespace {

using Values = std::map<std::string, json, std::less<>>;

struct Switches {
    Values ofChannel; // without the channel's name
    Values ofAll;
    int32_t version = 0; // how often the gateway has told some
};

// Replaced whole: who reads keeps the ones that it found.
std::mutex switchesLock;
// Starts with an empty Switches, so readers need no check for null before the gateway has sent
// any.
std::shared_ptr<const Switches>& currentSwitches = *new std::shared_ptr<const Switches>(new Switches);

std::shared_ptr<const Switches> GetSwitches()
{
    // Held just while the pointer is copied; the lookup itself runs without this lock.
    std::lock_guard guard(switchesLock);
    return currentSwitches;
}

bool Convert(const json& from, bool& to)
{
    if (!from.is_boolean()) return false;
    to = from.get<bool>();
    return true;
}

bool Convert(const json& from, int32_t& to)
{
    // get narrows without a word, so the result is turned back into JSON and compared: 3000000000
    // becomes -1294967296, differs and is refused.
    if (!from.is_number_integer() || from != json(from.get<int32_t>())) return false;
    to = from.get<int32_t>();
    return true;
}

bool Convert(const json& from, float& to)
{
    // A value written as 1 is parsed as an integer and refused here, while 1.0 passes.
    if (!from.is_number_float()) return false;
    to = from.get<float>();
    return true;
}

bool Convert(const json& from, std::string& to)
{
    // Null is taken for an empty text, so such a switch counts as found.
    if (!from.is_string() && !from.is_null()) return false;
    to = from.is_null() ? "" : from.get<std::string>();
    return true;
}

template <class T>
bool Read(const Values& values, std::string_view key, T& value)
{
    const auto found = values.find(key);
    if (found == values.end()) return false;
    if (Convert(found->second, value)) return true;
    Log::Once(engine::LogLevel::Error,
              "The switch " + found->first + " is of another type: " + found->second.type_name());
    return false;
}

// Some are read in every frame: each type keeps what it has found until there are new ones.
template <class T>
struct GameJsonCache {
    std::mutex lock;
    int32_t version = 0;
    std::map<std::string, std::pair<bool, T>, std::less<>> found;
};

template <class T>
bool Find(std::string_view key, T& value, const char* type)
{
    // A static of the template, hence one cache for each T. The same key may be kept in several,
    // with a different answer in each.
    static auto& cache = *new GameJsonCache<T>;
    const std::lock_guard guard(cache.lock);
    // Fetched with the cache's lock held. Otherwise a thread with older switches could add their
    // values after another thread had emptied the cache for the new ones.
    const auto switches = GetSwitches();
    if (cache.version < switches->version) {
        Log::Info("GameJsonCache Clear type: {}", type);
        cache.found.clear();
        cache.version = switches->version;
    }
    auto known = cache.found.find(key);
    if (known == cache.found.end()) {
        T read{};
        // The general value is tried when the channel has none, and also when the channel's is of
        // another type. A miss is cached too, with false, 0 or an empty text as its value.
        const bool isThere = Read(switches->ofChannel, key, read) || Read(switches->ofAll, key, read);
        // No log holds keys to other services.
        const bool isSecret = key.ends_with("key") || key.ends_with("Key");
        Log::Info("GameJsonCache AddCache type: {}, key: {}, result: {}, value: {}", type, key,
                  isThere ? "True" : "False", isSecret ? "***" : fmt::format("{}", read));
        known = cache.found.emplace(key, std::pair(isThere, read)).first;
    }
    // Written on a miss as well: a default that the caller has put into value is overwritten, so
    // the caller must go by the result.
    value = known->second.second;
    return known->second.first;
}

}

void GameSwitches::Set(const std::string& gameJson)
{
    // An empty text becomes null, which is no object, and so clears all switches. The false makes
    // parse return a discarded value instead of throwing; in that case the former switches stay.
    const json read = gameJson.empty() ? json() : json::parse(gameJson, nullptr, false);
    if (read.is_discarded()) return Log::Error("The switches of the gateway are no JSON.");
    const std::string channel = CommonConfig::Instance().Get("storeChannel", "") + '_';
    auto switches = std::make_shared<Switches>();
    if (read.is_object())
        for (const auto& [key, value] : read.items()) {
            // None is a list, and to copy one of lists in lists could take all of the stack.
            if (value.is_structured()) continue;
            switches->ofAll[key] = value;
            // For the channel "huawei", "huawei_x" is kept here as "x" and in ofAll under its full
            // name.
            if (key.starts_with(channel)) switches->ofChannel[key.substr(channel.size())] = value;
        }
    // The caches only notice a number higher than their own, so each new set must surpass the
    // last. Calls of Set therefore have to follow one another.
    switches->version = GetSwitches()->version + 1;
    std::lock_guard guard(switchesLock);
    currentSwitches = std::move(switches);
}

bool GameUtils::TryGetValueInGameJson(std::string_view key, bool& value)
{
    return Find(key, value, "bool");
}

bool GameUtils::TryGetValueInGameJson(std::string_view key, int32_t& value)
{
    return Find(key, value, "int32");
}

bool GameUtils::TryGetValueInGameJson(std::string_view key, float& value)
{
    return Find(key, value, "float");
}

bool GameUtils::TryGetValueInGameJson(std::string_view key, std::string& value)
{
    return Find(key, value, "text");
}

bool GameUtils::HasSwitch(std::string_view key)
{
    // One snapshot serves both lookups. The type plays no part, so this may be true where
    // TryGetValueInGameJson returns false; lists and objects, which Set leaves out, count as
    // absent.
    const auto switches = GetSwitches();
    return switches->ofChannel.contains(key) || switches->ofAll.contains(key);
}
