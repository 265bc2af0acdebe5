#pragma once

#include "protocol/codec/MemoryBound.h"
#include "protocol/codec/Type.h"

#include <cstddef>
#include <type_traits>

// What the generated code is made of. Only generated sources include this.
namespace qvio {

template <class T>
inline constexpr bool IsShared = false;
template <class T>
inline constexpr bool IsShared<Shared<T>> = true;

template <class T>
concept Generated = requires
{
    T::TYPE;
};

template <class T>
struct Pointee {
    using Object = T;
};
template <class T>
struct Pointee<Shared<T>> {
    using Object = T;
};
template <class T>
using ObjectOf = typename Pointee<T>::Object;

template <class T>
constexpr uint32_t LeastBytes()
{
    if constexpr (std::is_arithmetic_v<T>) return sizeof(T);
    if constexpr (Generated<ObjectOf<T>>) return ObjectOf<T>::LEAST_BYTES;
    return 1;
}

// What an element takes by itself: what it holds comes on top.
template <class T>
constexpr uint32_t Memory()
{
    return sizeof(T) + (IsShared<T> ? sizeof(SharedBox<ObjectOf<T>>) : 0);
}

inline uint32_t ReadCount(OctetsStream& os, uint32_t leastBytesEach, uint32_t memoryEach)
{
    const uint32_t count = os.UnmarshalCount(leastBytesEach);
    MemoryBound::Take(count, memoryEach);
    return count;
}

template <class T>
SharedHeader* New(bool pooled)
{
    if constexpr (T::REUSED)
        if (pooled && ProtocolPoolMgr::GlobalEnablePool) return ProtocolPool<T>::Get().Detach();
    return MakeShared<T>().Detach();
}

template <class T>
void WriteElement(OctetsStream& os, const T& value)
{
    if constexpr (IsShared<T>) {
        if (value)
            value->Marshal(os);
        else
            ObjectOf<T>().Marshal(os);
    } else if constexpr (Generated<T>) {
        value.Marshal(os);
    } else {
        os.Marshal(value);
    }
}

template <class T>
void ReadElement(OctetsStream& os, T& value)
{
    if constexpr (IsShared<T>) {
        value = T(New<ObjectOf<T>>(os.pooled));
        value->Unmarshal(os);
    } else if constexpr (Generated<T>) {
        value.Unmarshal(os);
    } else {
        os.Unmarshal(value);
    }
}

template <class T>
void Write(OctetsStream& os, const std::vector<T>& list)
{
    os.Compact_uint32(static_cast<uint32_t>(list.size()));
    for (const T& element : list)
        WriteElement(os, element);
}

template <class T>
void Write(OctetsStream& os, const Set<T>& set)
{
    os.Compact_uint32(static_cast<uint32_t>(set.size()));
    for (const T& element : set)
        WriteElement(os, element);
}

template <class K, class V>
void Write(OctetsStream& os, const Map<K, V>& map)
{
    os.Compact_uint32(static_cast<uint32_t>(map.size()));
    for (const auto& [key, value] : map) {
        WriteElement(os, key);
        WriteElement(os, value);
    }
}

template <class T>
void Read(OctetsStream& os, std::vector<T>& list)
{
    list.clear();
    const uint32_t count = ReadCount(os, LeastBytes<T>(), Memory<T>());
    list.reserve(count);
    for (uint32_t i = 0; i < count; ++i)
        ReadElement(os, list.emplace_back());
}

template <class T>
void Read(OctetsStream& os, Set<T>& set)
{
    set.clear();
    for (uint32_t count = ReadCount(os, LeastBytes<T>(), Memory<T>()); count > 0; --count) {
        T element{};
        ReadElement(os, element);
        set.insert(element);
    }
}

template <class K, class V>
void Read(OctetsStream& os, Map<K, V>& map)
{
    map.clear();
    const uint32_t count = ReadCount(os, LeastBytes<K>() + LeastBytes<V>(), Memory<K>() + Memory<V>());
    map.reserve(count);
    for (uint32_t i = 0; i < count; ++i) {
        K key{};
        ReadElement(os, key);
        if (map.contains(key)) throw MarshalException("a doubled key");
        ReadElement(os, map[key]);
    }
}

template <class T>
constexpr Kind KindOf()
{
    if constexpr (std::is_same_v<T, bool>) return Kind::Bool;
    if constexpr (std::is_same_v<T, uint8_t>) return Kind::Byte;
    if constexpr (std::is_same_v<T, int16_t>) return Kind::Short;
    if constexpr (std::is_same_v<T, int32_t>) return Kind::Int;
    if constexpr (std::is_same_v<T, int64_t>) return Kind::Long;
    if constexpr (std::is_same_v<T, float>) return Kind::Float;
    if constexpr (std::is_same_v<T, double>) return Kind::Double;
    if constexpr (std::is_same_v<T, std::string>) return Kind::Text;
    if constexpr (std::is_same_v<T, Octets>) return Kind::Bytes;
    return Kind::Record;
}

template <class T>
constexpr const Type* RecordOf()
{
    if constexpr (Generated<ObjectOf<T>>) return &ObjectOf<T>::TYPE;
    return nullptr;
}

template <class T>
void* Address(T& element)
{
    if constexpr (IsShared<T>)
        return element.get();
    else
        return &element;
}

template <class T>
T Fresh()
{
    if constexpr (IsShared<T>)
        return MakeShared<ObjectOf<T>>();
    else
        return T();
}

template <class C>
uint32_t SizeOf(const void* collection)
{
    return static_cast<uint32_t>(static_cast<const C*>(collection)->size());
}
template <class C>
void Clear(void* collection)
{
    static_cast<C*>(collection)->clear();
}
template <class C>
void Assign(void* to, const void* from)
{
    *static_cast<C*>(to) = *static_cast<const C*>(from);
}

template <class C>
struct CollectionOf;

template <class T>
struct CollectionOf<std::vector<T>> {
    using C = std::vector<T>;
    static void* At(void* list, uint32_t index) { return Address((*static_cast<C*>(list))[index]); }
    static void* Add(void* list, const void*) { return Address(static_cast<C*>(list)->emplace_back(Fresh<T>())); }
    static void RemoveAt(void* list, uint32_t index)
    {
        C& elements = *static_cast<C*>(list);
        elements.erase(elements.begin() + index);
    }
    static constexpr Collection value{Kind::Int, KindOf<T>(), RecordOf<T>(), IsShared<T>, SizeOf<C>, At,
                                      nullptr,   nullptr,     Add,           RemoveAt,    Clear<C>,  Assign<C>};
};

template <class T>
struct CollectionOf<Set<T>> {
    using C = Set<T>;
    static void* At(void* set, uint32_t index)
    {
        auto element = static_cast<C*>(set)->begin();
        while (index-- > 0)
            ++element;
        return const_cast<T*>(&*element);
    }
    static void* Add(void* set, const void* element)
    {
        return static_cast<C*>(set)->insert(*static_cast<const T*>(element)) ? set : nullptr;
    }
    static constexpr Collection value{Kind::Int, KindOf<T>(), RecordOf<T>(), false,   SizeOf<C>, At,
                                      nullptr,   nullptr,     Add,           nullptr, Clear<C>,  Assign<C>};
};

template <class K, class V>
struct CollectionOf<Map<K, V>> {
    using C = Map<K, V>;
    static void* At(void* map, uint32_t index) { return Address((static_cast<C*>(map)->begin() + index)->second); }
    static const void* KeyAt(const void* map, uint32_t index)
    {
        return &(static_cast<const C*>(map)->begin() + index)->first;
    }
    static void* Find(void* map, const void* key)
    {
        V* value = static_cast<C*>(map)->Get(*static_cast<const K*>(key));
        return value ? Address(*value) : nullptr;
    }
    static void* Add(void* map, const void* key)
    {
        const K& wanted = *static_cast<const K*>(key);
        return static_cast<C*>(map)->insert(wanted, Fresh<V>()) ? Find(map, key) : nullptr;
    }
    static void RemoveAt(void* map, uint32_t index)
    {
        C& entries = *static_cast<C*>(map);
        entries.erase(entries.begin() + index);
    }
    static constexpr Collection value{KindOf<K>(), KindOf<V>(), RecordOf<V>(), IsShared<V>, SizeOf<C>, At,
                                      KeyAt,       Find,        Add,           RemoveAt,    Clear<C>,  Assign<C>};
};

template <class T>
constexpr Type MakeType(const char* name, const char* space, Layout layout, std::span<const Field> fields)
{
    return {name,
            space,
            layout,
            fields,
            [](const void* object, OctetsStream& os) { static_cast<const T*>(object)->Marshal(os); },
            [](void* object, OctetsStream& os) { static_cast<T*>(object)->Unmarshal(os); },
            []() -> const void* {
                static const T defaults;
                return &defaults;
            },
            New<T>};
}

}
