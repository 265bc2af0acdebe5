#pragma once

#include "client/battle/objects/MyObjectPool.h"

#include <vector>

// Lists for the length of one call. They come empty, and with the memory that they once needed.
template <class T>
class MyListPool {
public:
    using List = qvio::Shared<std::vector<T>>;

    static List Get() { return Pool().Get(); }
    static void Release(List& toRelease)
    {
        Pool().Release(toRelease);
        toRelease = nullptr;
    }

private:
    static MyObjectPool<std::vector<T>>& Pool()
    {
        static auto& s_ListPool = *new MyObjectPool<std::vector<T>>({}, [](std::vector<T>& list) { list.clear(); });
        return s_ListPool;
    }
};

// One that goes back by itself, whatever happens meanwhile.
template <class T>
class PooledList {
public:
    PooledList() = default;
    ~PooledList() { MyListPool<T>::Release(_list); }
    PooledList(const PooledList&) = delete;

    std::vector<T>& operator*() const { return *_list; }
    std::vector<T>* operator->() const { return _list.get(); }

private:
    typename MyListPool<T>::List _list = MyListPool<T>::Get();
};
