#pragma once

#include "protocol/codec/Octets.h"

#include <functional>
#include <stdexcept>
#include <vector>

namespace qvio {

// Finds positions by hash. Small collections do without and are searched.
class HashIndex {
public:
    static constexpr uint32_t Smallest = 12;
    static constexpr uint32_t None = UINT32_MAX;

    bool Empty() const { return slots.empty(); }
    void Clear() { slots.clear(); }
    void Rebuild(uint32_t expected);
    void Add(uint32_t hash, uint32_t position);
    bool Full(uint32_t count) const { return 2 * (count + 1) > slots.size(); }

    template <class Same>
    uint32_t Find(uint32_t hash, Same&& same) const
    {
        const uint32_t mask = static_cast<uint32_t>(slots.size()) - 1;
        for (uint32_t at = hash & mask;; at = (at + 1) & mask) {
            const Slot& slot = slots[at];
            if (slot.position == None) return None;
            if (slot.hash == hash && same(slot.position)) return slot.position;
        }
    }

private:
    struct Slot {
        uint32_t hash = 0;
        uint32_t position = None;
    };
    std::vector<Slot> slots;
};

inline uint32_t MixHash(uint64_t value)
{
    value *= 0x9E3779B97F4A7C15u;
    return static_cast<uint32_t>(value >> 32);
}

inline uint64_t Combine(uint64_t first, uint64_t second)
{
    return first * 0x9E3779B97F4A7C15u + second;
}

template <class K>
uint32_t HashKey(const K& key)
{
    if constexpr (std::is_integral_v<K>)
        return MixHash(static_cast<uint64_t>(key));
    else if constexpr (std::is_same_v<K, std::string>)
        return static_cast<uint32_t>(std::hash<std::string_view>()(key));
    else
        return MixHash(key.KeyHash());
}

// A map that keeps the order in which its entries came: received order shows on the screen.
template <class K, class V>
class Map {
public:
    struct Entry {
        K first;
        V second;
    };
    using key_type = K;
    using mapped_type = V;
    using value_type = Entry;
    using iterator = typename std::vector<Entry>::iterator;
    using const_iterator = typename std::vector<Entry>::const_iterator;

    Map() = default;
    Map(std::initializer_list<Entry> from)
    {
        for (const Entry& entry : from)
            insert(entry.first, entry.second);
    }

    iterator begin() { return entries.begin(); }
    iterator end() { return entries.end(); }
    const_iterator begin() const { return entries.begin(); }
    const_iterator end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    void reserve(size_t count) { entries.reserve(count); }

    void clear()
    {
        entries.clear();
        index.Clear();
    }

    // The value of a key, or none.
    V* Get(const K& key)
    {
        const uint32_t at = Position(key);
        return at == HashIndex::None ? nullptr : &entries[at].second;
    }
    const V* Get(const K& key) const { return const_cast<Map*>(this)->Get(key); }

    bool contains(const K& key) const { return Position(key) != HashIndex::None; }

    iterator find(const K& key)
    {
        const uint32_t at = Position(key);
        return at == HashIndex::None ? end() : begin() + at;
    }
    const_iterator find(const K& key) const { return const_cast<Map*>(this)->find(key); }

    V& at(const K& key)
    {
        if (V* value = Get(key)) return *value;
        throw std::out_of_range("no such key");
    }
    const V& at(const K& key) const { return const_cast<Map*>(this)->at(key); }

    V& operator[](const K& key)
    {
        if (V* value = Get(key)) return *value;
        return Append(key, V());
    }

    // False, and nothing changes, when the key is there.
    bool insert(const K& key, V value)
    {
        if (contains(key)) return false;
        Append(key, std::move(value));
        return true;
    }

    bool erase(const K& key)
    {
        const uint32_t at = Position(key);
        if (at == HashIndex::None) return false;
        erase(begin() + at);
        return true;
    }

    iterator erase(iterator entry)
    {
        const iterator next = entries.erase(entry);
        index.Clear();
        if (entries.size() > HashIndex::Smallest) Reindex();
        return next;
    }

private:
    uint32_t Position(const K& key) const
    {
        if (index.Empty()) {
            for (uint32_t i = 0; i < entries.size(); ++i)
                if (entries[i].first == key) return i;
            return HashIndex::None;
        }
        return index.Find(HashKey(key), [&](uint32_t at) { return entries[at].first == key; });
    }

    V& Append(const K& key, V value)
    {
        entries.push_back({key, std::move(value)});
        const uint32_t count = static_cast<uint32_t>(entries.size());
        if (count > HashIndex::Smallest) {
            if (index.Empty() || index.Full(count))
                Reindex();
            else
                index.Add(HashKey(key), count - 1);
        }
        return entries.back().second;
    }

    void Reindex()
    {
        index.Rebuild(static_cast<uint32_t>(entries.size()));
        for (uint32_t i = 0; i < entries.size(); ++i)
            index.Add(HashKey(entries[i].first), i);
    }

    std::vector<Entry> entries;
    HashIndex index;
};

// Each element once, in the order in which they came.
template <class T>
class Set {
    struct Nothing {};
    using Elements = Map<T, Nothing>;

public:
    using value_type = T;
    class const_iterator {
    public:
        explicit const_iterator(typename Elements::const_iterator at) : at(at) {}
        const T& operator*() const { return at->first; }
        const_iterator& operator++()
        {
            ++at;
            return *this;
        }
        bool operator==(const const_iterator&) const = default;

    private:
        typename Elements::const_iterator at;
    };

    Set() = default;
    Set(std::initializer_list<T> from)
    {
        for (const T& element : from)
            insert(element);
    }

    const_iterator begin() const { return const_iterator(elements.begin()); }
    const_iterator end() const { return const_iterator(elements.end()); }
    size_t size() const { return elements.size(); }
    bool empty() const { return elements.empty(); }
    bool contains(const T& element) const { return elements.contains(element); }
    bool insert(const T& element) { return elements.insert(element, {}); }
    bool erase(const T& element) { return elements.erase(element); }
    void clear() { elements.clear(); }

private:
    Elements elements;
};

}
