#include "client/battle/camera/TouchManager.h"

#include "engine/device/Screen.h"
#include "toolkit/Stage.h"

static constexpr float LongPress = 0.25f;

TouchManager* TouchManager::Instance()
{
    static TouchManager instance;
    return &instance;
}

void TouchManager::InitGesture(Ref<ui::Node> node)
{
    DestroyGesture();
    touched = node;
    node->longPressSeconds = LongPress;
    node->onClick.Add(this, &TouchManager::OnClickAction);
    node->onSwipe.Add(this, [this](ui::Event& event) { OnSwipe.Raise(event); });
    node->onLongPress.Add(this, [this](ui::Event& event) { OnLongPress.Raise(event); });
    node->onPinch.Add(this, [this](ui::Event& event) { OnPinch.Raise(event); });
}

void TouchManager::DestroyGesture()
{
    if (!touched) return;
    for (ui::Signal* signal : {&touched->onClick, &touched->onSwipe, &touched->onLongPress, &touched->onPinch})
        signal->RemoveAll(this);
}

void TouchManager::OnClickAction(ui::Event& event)
{
    const Vector2 place = Screen::ToScreen(event.place * ui::Stage::GetScale());
    if (event.clicks == 2 && !OnDoubleClick.IsEmpty())
        OnDoubleClick.Raise(place);
    else
        OnClick.Raise(place);
}
