/*
 * Keeps objects in one stack for each pool name: Recycle pushes to the end, Alloc takes from
 * there, and a pool comes into being when its name is first used.
 */
#include "client/battle/objects/PoolManager.h"

#include "client/core/Manager.h"

using namespace engine;

Ref<PoolManager> PoolManager::Instance()
{
    static Ref<PoolManager> instance;
    return GameUtils::AddManager(instance);
}

Ref<Object> PoolManager::Alloc(const std::string& poolName)
{
    Pool& pool = GetPool(poolName);
    if (pool.empty()) return {};
    const Ref<Object> object = pool.back();
    pool.pop_back();
    return object;
}

void PoolManager::Recycle(const std::string& poolName, Ref<Object> object)
{
    GetPool(poolName).push_back(object);
}
