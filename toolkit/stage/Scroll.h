#pragma once

#include "toolkit/stage/Event.h"

#include "engine/maths/Rect.h"
#include "engine/object/Tween.h"

namespace engine {
class Canvas;
}

namespace ui {

class Container;
class Node;

// Moves the children of a component behind the opening that it is.
class Scroll {
public:
    enum class Way : uint8_t { Across, Down, Both };

    Scroll(Container& owner, Way way) : owner(owner), way(way) {}

    // How far the content has moved, from 0 to content minus view.
    Vector2 GetPosition() const { return position; }
    void SetPosition(Vector2 value, bool smooth = false);
    // The same from 0 to 1.
    Vector2 GetPercent() const;
    void SetPercent(Vector2 value, bool smooth = false);
    Vector2 GetContentSize() const;
    Vector2 GetViewSize() const;

    void ScrollTo(Ref<Node> child, bool smooth = false);
    void ScrollToTop(bool smooth = false) { SetPosition({}, smooth); }
    void ScrollToBottom(bool smooth = false);
    bool IsAtBottom() const;

    // There is more on this axis than fits: 0 across, 1 down.
    bool CanMove(int axis) const { return Moves(axis) && (paged || GetContentSize()[axis] > GetViewSize()[axis] + 1); }
    // The player's finger moves it now.
    bool IsDragged() const { return dragged; }

    // Stops only at whole pages, each as large as the view.
    void SetPaged(bool value) { paged = value; }
    int GetPage() const;
    void SetPage(int page, bool smooth = false);
    int CountPages() const;

    Signal onScroll, onScrollEnd;

private:
    friend class Container;
    friend class Touch;

    // The opening has this size now: works out how large the content is.
    Vector2 Fit(Vector2 size);
    Vector2 Within(Vector2 wanted) const;
    bool Moves(int axis) const;
    void Drag(Vector2 by);
    // The finger let go at so many units a second.
    void Release(Vector2 speed);
    void Wheel(float notches);
    // A mouse takes hold of the bar there, if there is one: from then on the bar follows it, until Release.
    bool Grip(Vector2 place);
    void DragBar(Vector2 place);
    void MoveTo(Vector2 place);
    void End();
    // Rows that move across leave no room for a bar: theirs only shows.
    bool HasBar(int axis) const;
    struct Bar {
        float begin, length;
    };
    Bar GetBar(int axis) const;
    void DrawBars(engine::Canvas& canvas) const;

    Container& owner;
    Way way;
    Vector2 position{}, content{}, view{};
    engine::Tween glide;
    Vector2 glidesTo{};
    bool dragged = false, paged = false;
    // The bar that a mouse holds, and how far from its beginning.
    int gripped = 1;
    float grip = 0;
};

}
