/*
 * Parses lines of "key:value" into a map and keeps one configuration for the whole process.
 * Instance makes it from the built-in text unless Use has set another before. The lock covers
 * making and replacing it, not the reference that Instance returns: Use destroys the former
 * object, so nobody may still hold it then.
 */
#include "client/core/CommonConfig.h"

#include "engine/Log.h"
#include "engine/assets/Bundle.h"
#include "engine/text/Trim.h"

#include <memory>
#include <mutex>
#include <stdexcept>

namespace {

std::mutex configLock;
// Allocated and never freed, so it outlasts the destructors that run at exit.
std::unique_ptr<const CommonConfig>& currentConfig = *new std::unique_ptr<const CommonConfig>;

std::string BuiltInText()
{
    if (const auto text = engine::BuiltIn::Get<engine::TextAsset>("config")) return text->bytes;
    engine::Log::Error("The client has no text \"config\".");
    return {};
}

}

const CommonConfig& CommonConfig::Instance()
{
    std::lock_guard guard(configLock);
    if (!currentConfig) currentConfig = std::make_unique<CommonConfig>(BuiltInText());
    return *currentConfig;
}

void CommonConfig::Use(std::string_view text)
{
    std::lock_guard guard(configLock);
    currentConfig = std::make_unique<CommonConfig>(text);
}

CommonConfig::CommonConfig(std::string_view whole)
{
    const std::string trimmed = Trim(whole);
    for (std::string_view text = trimmed; !text.empty();) {
        std::string line(text.substr(0, text.find('\n')));
        // The 1 is for the line break. The last line has none, and std::min keeps remove_prefix
        // within the text.
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        std::erase(line, '\r');
        const size_t colon = line.find(':');
        if (line.starts_with('#') || colon == line.npos) continue;
        // The first colon divides: "a:b:c" gives the key "a" and the value "b:c". Of two lines
        // with the same key the later one wins.
        _values[line.substr(0, colon)] = line.substr(colon + 1);
    }
}

const std::string& CommonConfig::Get(std::string_view key) const
{
    const auto found = _values.find(key);
    if (found == _values.end())
        throw std::out_of_range("the client's configuration has no \"" + std::string(key) + '"');
    return found->second;
}

std::string CommonConfig::Get(std::string_view key, std::string otherwise) const
{
    const auto found = _values.find(key);
    return found == _values.end() ? std::move(otherwise) : found->second;
}
