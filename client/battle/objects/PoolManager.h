#pragma once

#include "engine/object/Object.h"

#include <map>
#include <string>
#include <vector>

// Models out of use, by the name of their pool. It neither makes nor hides them; one may go with its scene meanwhile.
class PoolManager : public engine::Component {
public:
    static engine::Ref<PoolManager> Instance();

    // The last is the first to go out.
    using Pool = std::vector<engine::Ref<engine::Object>>;
    Pool& GetPool(const std::string& poolName) { return _poolMap[poolName]; }

    // None when the pool is empty.
    engine::Ref<engine::Object> Alloc(const std::string& poolName);
    void Recycle(const std::string& poolName, engine::Ref<engine::Object> object);

private:
    std::map<std::string, Pool> _poolMap;
};
