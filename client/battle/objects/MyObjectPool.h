#pragma once

#include "engine/Log.h"
#include "protocol/codec/Shared.h"

#include <cstdint>
#include <functional>
#include <mutex>
#include <utility>
#include <vector>

// Objects that are used again and again: what was given back last is the first to go out.
template <class T>
class MyObjectPool {
public:
    using Action = std::function<void(T&)>;

    // Keeps no more free objects than that.
    explicit MyObjectPool(Action actionOnGet = {}, Action actionOnRelease = {}, int32_t max_size = 1000)
        : m_ActionOnGet(std::move(actionOnGet)), m_ActionOnRelease(std::move(actionOnRelease)), m_MaxSize(max_size)
    {
    }

    qvio::Shared<T> Get()
    {
        qvio::Shared<T> element;
        if (m_Stack.empty()) {
            element = qvio::MakeShared<T>();
            _made++;
        } else {
            element = std::move(m_Stack.back());
            m_Stack.pop_back();
        }
        if (m_ActionOnGet) m_ActionOnGet(*element);
        return element;
    }
    // Once for each Get.
    void Release(const qvio::Shared<T>& element)
    {
        if (!m_Stack.empty() && m_Stack.back() == element)
            return engine::Log::Error("Internal error. Trying to destroy object that is already released to pool.");
        if (m_ActionOnRelease) m_ActionOnRelease(*element);
        if (countInactive() < m_MaxSize)
            m_Stack.push_back(element);
        else
            _dropped++;
    }

    int32_t countAll() const { return _made; }
    int32_t countRelease() const { return _dropped; }
    int32_t countInactive() const { return static_cast<int32_t>(m_Stack.size()); }
    int32_t countActive() const { return _made - countInactive() - _dropped; }

private:
    std::vector<qvio::Shared<T>> m_Stack;
    Action m_ActionOnGet, m_ActionOnRelease;
    int32_t m_MaxSize;
    int32_t _made = 0, _dropped = 0;
};

// One for all who need a T.
template <class T>
class MyObjectPoolDefault {
public:
    static qvio::Shared<T> Get() { return Pool().Get(); }
    static void Release(const qvio::Shared<T>& toRelease) { Pool().Release(toRelease); }

private:
    // To the end of the process: statics may still give things back while others are being destroyed.
    static MyObjectPool<T>& Pool()
    {
        static auto& s_ObjectPool = *new MyObjectPool<T>;
        return s_ObjectPool;
    }
};

// For several threads. An object is with one of them at a time.
template <class T>
class MyObjectPoolLock {
public:
    using Action = typename MyObjectPool<T>::Action;

    explicit MyObjectPoolLock(Action actionOnGet = {}, Action actionOnRelease = {})
        : m_pool(std::move(actionOnGet), std::move(actionOnRelease))
    {
    }
    qvio::Shared<T> Get()
    {
        const std::lock_guard lock(m_poolLock);
        return m_pool.Get();
    }
    // Takes the caller's own hold, so that nobody counts owners outside of the lock.
    void Release(qvio::Shared<T>&& element)
    {
        const std::lock_guard lock(m_poolLock);
        m_pool.Release(std::exchange(element, nullptr));
    }

private:
    MyObjectPool<T> m_pool;
    std::recursive_mutex m_poolLock;
};
