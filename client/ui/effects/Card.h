#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "engine/object/Tween.h"

// A card with two faces that can be turned over.
class Card : public SkeinPanel {
public:
    Ref<ui::Node> _back;
    Ref<ui::Node> _front;

    static constexpr float TurnSeconds = 0.5f;
    // Nothing while it turns already.
    void Turn(std::function<void()> finished = {});
    // Lies there at once.
    void Show(bool front);

private:
    void TurnInTween(float degrees, bool toFront);

    Tween _tween;
};
