#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <utility>
#include <vector>

// Floats up from a place on the map and fades: what the player has got there, or what somebody says.
class PanelHudText : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> RewardText;

    // By id and number, one after the other.
    static void ShowGoods(Vector3 place, const Map<int32_t, int32_t>& goods);
    // Stays over the object.
    static void ShowText(Ref<Object> over, const std::string& text);

protected:
    void Start() override;

private:
    static Ref<PanelHudText> Open(Ref<Object> place);
    void Play();
    void ShowNext();

    std::string _text;
    std::vector<std::pair<int32_t, int32_t>> _goods;
    size_t _next = 0;
};
