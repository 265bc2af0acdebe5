#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

namespace engine {

class Tracked;

// Where a Ref looks up whether its thing is still there. The state of a place counts up: odd while its thing lives,
// even from the moment it is destroyed, and odd again once its memory is gone. A number is used for one thing only.
struct Life {
    uint32_t place = 0;
    uint32_t birth = 0;

    bool IsAlive() const { return states[place] == birth; }
    bool HasMemory() const { return states[place] - birth <= 1; }
    friend bool operator==(const Life&, const Life&) = default;

    static uint32_t* states;
    // How many things have been destroyed so far: whoever keeps many needs to look for the dead only after one has died.
    static inline uint64_t ended = 0;
};

// Base of whatever a Ref may point to: objects, components, UI nodes, managers that listen to events.
class Tracked {
public:
    Tracked();
    Tracked(const Tracked&) : Tracked() {}
    Tracked& operator=(const Tracked&) { return *this; }
    const Life& GetLife() const { return life; }
    bool IsAlive() const { return life.IsAlive(); }

protected:
    ~Tracked();
    // From now on every Ref to this tests as none. Its memory may stay for its last steps.
    void EndRefs();

private:
    Life life;
};

struct MissingObject : std::runtime_error {
    MissingObject() : std::runtime_error("an object is used that is missing or gone") {}
};

template <class U, class T>
concept IsKindOf = std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>;

// Knows a thing without keeping it. Tests false from the moment the thing is destroyed; nobody needs to clear it.
// What is being destroyed can still be reached with -> in its last steps; after that, and on none, -> throws.
// T may be incomplete where a Ref<T> is only kept and passed on.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : pointer(thing)
    {
        if (thing) life = thing->GetLife();
    }
    // For an interface that a tracked thing offers.
    Ref(T* interface, const Life& owner) : pointer(interface), life(interface ? owner : Life{}) {}
    template <IsKindOf<T> U>
    Ref(const Ref<U>& other) : pointer(other.Address()), life(other.GetLife())
    {
    }

    explicit operator bool() const { return pointer && life.IsAlive(); }
    T* operator->() const
    {
        if (!pointer || !life.HasMemory()) throw MissingObject();
        return pointer;
    }
    T& operator*() const { return *operator->(); }
    // For use within the same call; none when the thing is destroyed.
    T* Get() const { return *this ? pointer : nullptr; }

    // The same thing as another class, or none.
    template <class U>
    Ref<U> As() const
    {
        return *this ? Ref<U>(dynamic_cast<U*>(pointer), life) : Ref<U>();
    }

    const Life& GetLife() const { return life; }
    T* Address() const { return pointer && life.HasMemory() ? pointer : nullptr; }

    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
    template <class U>
    friend bool operator==(const Ref& a, const Ref<U>& b)
    {
        return a.GetLife() == b.GetLife() || (!a && !b);
    }

private:
    T* pointer = nullptr;
    Life life;
};

}

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const
    {
        return std::hash<uint64_t>()(uint64_t{ref.GetLife().place} << 32 | ref.GetLife().birth);
    }
};
