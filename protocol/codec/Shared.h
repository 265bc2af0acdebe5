#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <utility>
#include <vector>

namespace qvio {

// What several windows hold and edit at once: a received body, an entry of a received list. Counted, for one thread.
// T may be incomplete where a Shared<T> is only kept and passed on.
struct alignas(16) SharedHeader {
    uint32_t owners = 0;
    void (*release)(SharedHeader*) = nullptr;
};

template <class T>
class Shared {
public:
    Shared() = default;
    Shared(std::nullptr_t) {}
    explicit Shared(SharedHeader* counted) : header(counted) { Hold(); }
    Shared(const Shared& other) : header(other.header) { Hold(); }
    Shared(Shared&& other) noexcept : header(std::exchange(other.header, nullptr)) {}
    ~Shared() { Drop(); }
    Shared& operator=(Shared other) noexcept
    {
        std::swap(header, other.header);
        return *this;
    }

    T* get() const { return header ? reinterpret_cast<T*>(header + 1) : nullptr; }
    T* operator->() const { return reinterpret_cast<T*>(header + 1); }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return header != nullptr; }
    SharedHeader* Header() const { return header; }

    // Gives the object away uncounted, to be held again by Shared(header).
    SharedHeader* Detach()
    {
        --header->owners;
        return std::exchange(header, nullptr);
    }

    friend bool operator==(const Shared& a, const Shared& b) { return a.header == b.header; }

private:
    void Hold()
    {
        if (header) ++header->owners;
    }
    void Drop()
    {
        if (header && --header->owners == 0) header->release(header);
    }

    SharedHeader* header = nullptr;
};

template <class T>
struct SharedBox {
    SharedHeader header;
    T value;
};

template <class T, class... Args>
Shared<T> MakeShared(Args&&... args)
{
    static_assert(offsetof(SharedBox<T>, value) == sizeof(SharedHeader));
    auto* box = new SharedBox<T>{{}, T{std::forward<Args>(args)...}};
    box->header.release = [](SharedHeader* header) { delete reinterpret_cast<SharedBox<T>*>(header); };
    return Shared<T>(&box->header);
}

// A body or record by itself: Share(LobbyFriendResume{.roleId = 7}).
template <class T>
Shared<T> Share(T value)
{
    return MakeShared<T>(std::move(value));
}

// Objects of the busiest messages go back here once nobody holds them, with the memory of their texts and lists.
// The master switch is for measuring and for finding faults.
struct ProtocolPoolMgr {
    static inline bool GlobalEnablePool = true;
};

template <class T>
class ProtocolPool {
public:
    static Shared<T> Get()
    {
        if (free.empty()) {
            Shared<T> made = MakeShared<T>();
            made.Header()->release = [](SharedHeader* header) {
                if (free.size() < MostKept)
                    free.push_back(header);
                else
                    delete reinterpret_cast<SharedBox<T>*>(header);
            };
            return made;
        }
        SharedHeader* reused = free.back();
        free.pop_back();
        return Shared<T>(reused);
    }

private:
    // More than the largest battles show at once: what a flood of them took is given back.
    static constexpr size_t MostKept = 20'000;
    // Lives to the end of the process: statics may still give bodies back while others are being destroyed.
    static inline std::vector<SharedHeader*>& free = *new std::vector<SharedHeader*>;
};

}
