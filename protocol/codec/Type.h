#pragma once

#include "protocol/codec/Map.h"
#include "protocol/codec/Shared.h"

namespace qvio {

// What a definition says about its class, at run time: for hashes, texts and copies, for scripts, tests and tools.

enum class Kind : uint8_t { Bool, Byte, Short, Int, Long, Float, Double, Text, Bytes, Record, List, Set, Array, Map };

// Reaches into a collection of any C++ type.
struct Collection {
    Kind key; // of a map
    Kind element;
    const Type* record; // of record elements
    bool shared;        // elements are Shared<...>
    uint32_t (*size)(const void* collection);
    void* (*at)(void* collection, uint32_t index);
    const void* (*keyAt)(const void* collection, uint32_t index);
    void* (*find)(void* map, const void* key);
    void* (*add)(void* collection, const void* keyOrElement); // none when it is there already
    void (*removeAt)(void* collection, uint32_t index);
    void (*clear)(void* collection);
    void (*assign)(void* to, const void* from);
};

struct Field {
    const char* name;
    Kind kind;
    uint32_t offset;
    const Type* record = nullptr;
    const Collection* collection = nullptr;

    void* In(void* object) const { return static_cast<char*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

enum class Layout : uint8_t { Message, Record, Row };

struct Type {
    const char* name;
    const char* space; // the servers' name of the module
    Layout layout;
    std::span<const Field> fields;
    void (*marshal)(const void* object, OctetsStream& os);
    void (*unmarshal)(void* object, OctetsStream& os);
    const void* (*defaults)();
    SharedHeader* (*make)(bool pooled);

    const Field* Find(std::string_view field) const;
};

int32_t GetHashCode(const Type& type, const void* object);
std::string ToString(const Type& type, const void* object);
bool Equals(const Type& type, const void* a, const void* b);
void CopyFrom(const Type& type, void* to, const void* from);

// The hash that the servers reckon too; a request's check field is made from it.
template <class T>
int32_t GetHashCode(const T& object)
{
    return GetHashCode(T::TYPE, &object);
}

template <class T>
std::string ToString(const T& object)
{
    return ToString(T::TYPE, &object);
}

// Collections are equal only in one and the same record.
template <class T>
bool Equals(const T& a, const T& b)
{
    return Equals(T::TYPE, &a, &b);
}

// A deep copy that keeps the records which `to` already holds, so that others who hold them see the new values.
template <class T>
void CopyFrom(T& to, const T& from)
{
    CopyFrom(T::TYPE, &to, &from);
}

template <class T>
Octets ToBytes(const T& object)
{
    OctetsStream os;
    object.Marshal(os);
    return os.TakeWritten();
}

// A message body of any type.
class Body {
public:
    Body() = default;
    Body(const Type& type, SharedHeader* header) : type(&type), object(header) {}
    template <class Data>
    Body(const Shared<Data>& body) : type(&Data::TYPE), object(body.Header())
    {
    }

    explicit operator bool() const { return static_cast<bool>(object); }
    const Type& GetType() const { return *type; }
    void* Get() const { return object.get(); }

    // None when the body belongs to another message.
    template <class Message>
    Shared<typename Message::Data> As() const
    {
        if (type != &Message::Data::TYPE) return {};
        return Shared<typename Message::Data>(object.Header());
    }

private:
    const Type* type = nullptr;
    Shared<char> object;
};

}
