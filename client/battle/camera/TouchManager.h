#pragma once

#include "client/names.h"
#include "toolkit/stage/Node.h"

// Hands on what the player's fingers do on the map, so that nobody there needs to know the screen of the battle.
class TouchManager : public Tracked {
public:
    static TouchManager* Instance();

    // On the node that lies behind the battle's screen.
    void InitGesture(Ref<ui::Node> node);
    void DestroyGesture();
    // For what hangs over the map, which takes taps alone: whoever swipes there means the map.
    void TakeSwipes(const Ref<ui::Node>& node);

    // Pixels from the bottom left. A double click is a click when nobody waits for it, and so is a long press that has
    // not moved: slow fingers tap too.
    Signal<Vector2> OnClick, OnDoubleClick;
    // Each with its beginning, its steps and its end.
    ui::Signal OnSwipe, OnLongPress, OnPinch;

private:
    void OnClickAction(ui::Event& event);
    void OnLongPressAction(ui::Event& event);

    Ref<ui::Node> _touched;
};
