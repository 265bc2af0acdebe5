/*
 * Keeps two sets of values by key, preferences and secrets, each in a MessagePack file of its own
 * in the data folder. The public classes pass their calls on to a Store, which reads its file at
 * the first access and then works in memory. A change posts one save to the Loop, however many
 * more follow before it runs; Save writes at once, if anything has changed.
 */
#include "engine/device/Preferences.h"

#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/files/Files.h"

#include <nlohmann/json.hpp>

#include <utility>

namespace engine {

namespace {

using Values = nlohmann::json;

// A file of values by key. Its form keeps any bytes in texts, and whole numbers apart from others.
class Store {
public:
    Store(const char* file, bool secret) : file(file), secret(secret) {}

    // None when it is absent.
    const Values* Find(std::string_view key)
    {
        // The pointer returned below points into the values, so it is good only until they change
        // or are loaded anew.
        Load();
        const auto found = values.find(key);
        return found == values.end() ? nullptr : &*found;
    }
    std::string GetText(std::string_view key, std::string_view otherwise)
    {
        const Values* value = Find(key);
        return value && value->is_string() ? value->get<std::string>() : std::string(otherwise);
    }
    void Set(std::string_view key, Values value)
    {
        Load();
        Values& old = values[std::string(key)];
        // JSON numbers compare by value, so 1 equals 1.0. Without the look at the type, SetFloat
        // of 1 over a whole 1 would change nothing, and GetFloat would go on giving the default.
        if (old == value && old.type() == value.type()) return;
        old = std::move(value);
        Changed();
    }
    void Remove(std::string_view key)
    {
        Load();
        if (values.erase(std::string(key)) > 0) Changed();
    }
    void Clear()
    {
        Load();
        values = Values::object();
        Changed();
    }
    void Save()
    {
        // Changes are marked only after Load, so there is a path in "loaded" whenever this goes
        // on.
        if (!changed) return;
        const std::vector<uint8_t> bytes = Values::to_msgpack(values);
        // When there is no room, the next change tries again, and so does the end.
        changed = !Files::Write(loaded, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, secret);
    }

private:
    void Load()
    {
        const std::filesystem::path path = Files::DataFolder() / file;
        if (path == loaded) return;
        // If the data folder has changed, the old values must go to the old path, before "loaded"
        // and the values are replaced.
        Save();
        changed = false;
        loaded = path;
        values = Values::object();
        const auto bytes = Files::Read(path);
        if (!bytes) return;
        // The last argument turns exceptions off: broken bytes give a discarded value, which is no
        // object.
        Values read = Values::from_msgpack(*bytes, true, false);
        if (read.is_object())
            values = std::move(read);
        else
            Log::Error("{} is broken and starts anew", file);
    }
    void Changed()
    {
        changed = true;
        if (std::exchange(isPosted, true)) return;
        // The stores are never destroyed, so "this" is still valid when the loop gets to it.
        Loop::Post([this] {
            isPosted = false;
            Save();
        });
    }

    const char* file;
    bool secret;
    std::filesystem::path loaded;
    Values values;
    bool changed = false, isPosted = false;
};

Store& GetPreferences()
{
    static Store& store = *new Store("preferences", false);
    return store;
}

Store& GetSecrets()
{
    static Store& store = *new Store("secrets", true);
    return store;
}

}

int64_t Preferences::GetInt(std::string_view key, int64_t otherwise)
{
    const Values* value = GetPreferences().Find(key);
    // Takes unsigned numbers as well, which is what positive ones are after reading from
    // MessagePack.
    return value && value->is_number_integer() ? value->get<int64_t>() : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise)
{
    const Values* value = GetPreferences().Find(key);
    return value && value->is_number_float() ? value->get<float>() : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise)
{
    return GetPreferences().GetText(key, otherwise);
}

void Preferences::SetInt(std::string_view key, int64_t value)
{
    GetPreferences().Set(key, value);
}

void Preferences::SetFloat(std::string_view key, float value)
{
    GetPreferences().Set(key, value);
}

void Preferences::SetText(std::string_view key, std::string_view value)
{
    GetPreferences().Set(key, value);
}

bool Preferences::Has(std::string_view key)
{
    return GetPreferences().Find(key);
}

void Preferences::Remove(std::string_view key)
{
    GetPreferences().Remove(key);
}

void Preferences::Clear()
{
    GetPreferences().Clear();
}

void Preferences::Save()
{
    GetPreferences().Save();
}

std::string Secrets::Get(std::string_view key)
{
    return GetSecrets().GetText(key, {});
}

void Secrets::Set(std::string_view key, std::string_view value)
{
    GetSecrets().Set(key, value);
}

void Secrets::Remove(std::string_view key)
{
    GetSecrets().Remove(key);
}

void Secrets::Clear()
{
    GetSecrets().Clear();
}

void Secrets::Save()
{
    GetSecrets().Save();
}

}
