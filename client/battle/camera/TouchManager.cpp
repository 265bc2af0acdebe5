/*
 * Passes gestures from one node at a time, plus swipes and pinches from others, to its own
 * signals. InitGesture connects the node and DestroyGesture lets it go; taps are turned into
 * screen pixels, while long presses, swipes and pinches are handed on as events.
 */
#include "client/battle/camera/TouchManager.h"

#include "engine/device/Screen.h"
#include "toolkit/stage/Stage.h"

static constexpr float LongPress = 0.25f;

TouchManager* TouchManager::Instance()
{
    static TouchManager instance;
    return &instance;
}

void TouchManager::InitGesture(Ref<ui::Node> node)
{
    // Lets go of the former node first, which would otherwise keep raising the signals.
    DestroyGesture();
    _touched = node;
    node->longPressSeconds = LongPress;
    node->onClick.Add(this, &TouchManager::OnClickAction);
    node->onLongPress.Add(this, &TouchManager::OnLongPressAction);
    TakeSwipes(node);
}

void TouchManager::TakeSwipes(const Ref<ui::Node>& node)
{
    node->onSwipe.Add(this, [this](ui::Event& event) { OnSwipe.Raise(event); });
    node->onPinch.Add(this, [this](ui::Event& event) { OnPinch.Raise(event); });
}

void TouchManager::DestroyGesture()
{
    // Only the node of InitGesture is remembered; those given to TakeSwipes alone stay connected.
    if (!_touched) return;
    for (ui::Signal* signal : {&_touched->onClick, &_touched->onSwipe, &_touched->onLongPress, &_touched->onPinch})
        signal->RemoveAll(this);
}

static Vector2 PixelOf(const ui::Event& event)
{
    return Screen::ToScreen(event.place * ui::Stage::GetScale());
}

void TouchManager::OnClickAction(ui::Event& event)
{
    if (event.clicks == 2 && !OnDoubleClick.IsEmpty())
        OnDoubleClick.Raise(PixelOf(event));
    else
        OnClick.Raise(PixelOf(event));
}

void TouchManager::OnLongPressAction(ui::Event& event)
{
    OnLongPress.Raise(event);
    if (event.phase == ui::Event::Phase::End && event.clicks == 1) OnClick.Raise(PixelOf(event));
}
