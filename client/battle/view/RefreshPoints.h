#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <map>

namespace qv {
struct Vector2D;
}

// Where beaten enemies come back: a sign on the ground, and how long it still takes.
class RefreshPoints : public Component {
public:
    static Ref<RefreshPoints> Instance() { return _instance; }

    // In seconds from now on; below 0 it is gone.
    void Show(int32_t id, const Vector2D& position, int64_t refreshTime);

protected:
    void OnCreate() override { _instance = this; }

private:
    static Ref<RefreshPoints> _instance;
    std::map<int32_t, Ref<Object>> _npcRefreshMap;
};
