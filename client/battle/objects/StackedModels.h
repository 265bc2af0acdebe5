#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <vector>

namespace engine {
enum class Key : uint8_t;
}
class Actor;

// For developers: the left arrow key shows one alone of a player's units of a kind that stand on one another, the right
// one all again.
class StackedModels : public Component {
public:
    // Players have these keys, too, and mustn't lose sight of who marches off.
    void Update() override;

protected:
    void Start() override;

private:
    struct Hidden {
        Ref<Actor> unit, shown;

        bool IsCovered() const;
        void Show() const;
    };

    void OnKey(Key key);
    void Hide();

    std::vector<Hidden> _hidden;
};
