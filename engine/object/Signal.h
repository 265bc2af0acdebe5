#pragma once

#include "engine/object/Ref.h"
#include "engine/object/Step.h"

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

// Calls its handlers at once, in the order in which they were added. A handler ends with its owner. A raise goes over
// the list as it was when it began, so handlers may add and remove themselves and others.
template <class... Args>
class Signal {
public:
    using Function = std::function<void(Args...)>;

    // The same method of the same object is in the list once, however often it is added.
    template <class T, class Base>
    void Add(T* owner, void (Base::*method)(Args...))
    {
        if (Find(owner->GetLife(), KeyOf(method)) < Count()) return;
        Insert({owner->GetLife(), KeyOf(method), [owner, method](Args... args) { (owner->*method)(args...); }});
    }
    void Add(const Tracked* owner, Function function) { Insert({owner->GetLife(), {}, std::move(function)}); }
    // A method of another form, which the function calls. It counts as one that was added by itself.
    template <class Method>
    void Add(const Tracked* owner, Method method, Function function)
    {
        if (Find(owner->GetLife(), KeyOf(method)) < Count()) return;
        Insert({owner->GetLife(), KeyOf(method), std::move(function)});
    }

    template <class Method>
    void Remove(const Tracked* owner, Method method)
    {
        size_t index = Find(owner->GetLife(), KeyOf(method));
        if (index < Count()) Own().erase(Own().begin() + index);
    }
    void RemoveAll(const Tracked* owner)
    {
        if (handlers) std::erase_if(Own(), [&](const Handler& each) { return each.owner == owner->GetLife(); });
    }
    void Clear() { handlers = nullptr; }

    void Raise(Args... args) const
    {
        std::shared_ptr<const List> now = handlers;
        if (!now) return;
        for (const Handler& handler : *now)
            if (handler.owner.IsAlive()) RunStep([&] { handler.function(args...); });
    }

    bool IsEmpty() const
    {
        for (size_t i = 0; i < Count(); i++)
            if ((*handlers)[i].owner.IsAlive()) return false;
        return true;
    }

private:
    using Key = std::array<std::byte, 2 * sizeof(void*)>;
    struct Handler {
        Life owner;
        Key method;
        Function function;
    };
    using List = std::vector<Handler>;

    template <class Method>
    static Key KeyOf(Method method)
    {
        static_assert(sizeof(Method) <= sizeof(Key));
        Key key{};
        std::memcpy(key.data(), &method, sizeof method);
        return key;
    }

    size_t Count() const { return handlers ? handlers->size() : 0; }
    size_t Find(const Life& owner, const Key& method) const
    {
        size_t i = 0;
        while (i < Count() && !((*handlers)[i].owner == owner && (*handlers)[i].method == method))
            i++;
        return i;
    }
    // The list to change: a copy while a raise goes over it.
    List& Own()
    {
        if (!handlers)
            handlers = std::make_shared<List>();
        else if (handlers.use_count() > 1)
            handlers = std::make_shared<List>(*handlers);
        return *handlers;
    }
    void Insert(Handler handler)
    {
        std::erase_if(Own(), [](const Handler& each) { return !each.owner.IsAlive(); });
        Own().push_back(std::move(handler));
    }

    std::shared_ptr<List> handlers;
};

}
