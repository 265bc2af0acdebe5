#pragma once

#include "client/ui/SkeinPanel.h"
#include "toolkit/Loader.h"
#include "toolkit/Text.h"

#include <utility>
#include <vector>

// Floats up from a place on the map and fades: what the player has got there.
class PanelHudText : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> RewardText;

    // By id and number, one after the other.
    static void ShowGoods(Vector3 place, const Map<int32_t, int32_t>& goods);

protected:
    void Start() override { ShowNext(); }

private:
    void ShowNext();

    std::vector<std::pair<int32_t, int32_t>> _goods;
    size_t _next = 0;
};
