/*
 * Keeps how far a component's content has moved behind its opening, and turns drags, wheel
 * notches, grips on the bar and direct calls into that place. Fit supplies the content and view
 * sizes that the other methods clamp against, so SetPosition and the size getters settle the
 * layout first. Moves go through MoveTo, which raises onScroll; Fit alone corrects the place
 * without an event. A jump or a finished glide raises onScrollEnd.
 */
#include "toolkit/stage/Scroll.h"

#include "engine/draw/Canvas.h"
#include "toolkit/stage/Container.h"
#include "toolkit/stage/Layout.h"

#include <algorithm>
#include <cmath>

namespace ui {

namespace {

constexpr float Smooth = 0.3f;
// How far a released finger's speed still carries, in seconds.
constexpr float Glide = 0.35f;
// For one notch of a wheel.
constexpr float Notch = 130;
// Beside the rows of a list that is longer than its view.
constexpr float BarRoom = 16;

}

Vector2 Scroll::Fit(Vector2 size)
{
    view = size;
    float width = way == Way::Down ? view.x : Flow::Unlimited;
    Vector2 natural = Layout::Measure(owner.GetFlow(), owner, nullptr, width);
    if (way == Way::Down && !paged && natural.y > view.y + 1) {
        // The bar needs room only where the padding does not leave it already: with padding[2] at
        // 6 the rows lose 10 units of width, with 20 none. Narrower rows may be higher, so they
        // are measured again.
        width -= std::max(BarRoom - owner.GetFlow().padding[2], 0.f);
        natural = Layout::Measure(owner.GetFlow(), owner, nullptr, width);
    }
    content = glm::max(natural, view);
    if (way == Way::Down) content.x = width;
    if (way == Way::Across) content.y = view.y;
    // What is hidden is as high as its content, but comes back as the player left it.
    if (owner.IsShown()) position = Within(position);
    return content;
}

bool Scroll::Moves(int axis) const
{
    return way == Way::Both || (way == Way::Across) == (axis == 0);
}

Vector2 Scroll::GetContentSize() const
{
    Layout::Settle(owner);
    return content;
}

Vector2 Scroll::GetViewSize() const
{
    Layout::Settle(owner);
    return view;
}

Vector2 Scroll::Within(Vector2 wanted) const
{
    // Content may be narrower than the view once the bar has its room, so the upper bound is held
    // at 0 or more.
    return glm::clamp(wanted, Vector2(0), glm::max(content - view, Vector2(0)));
}

void Scroll::MoveTo(Vector2 place)
{
    if (place == position) return;
    position = place;
    Event event(&owner);
    onScroll.Raise(event);
}

void Scroll::SetPosition(Vector2 value, bool smooth)
{
    Layout::Settle(owner);
    const Vector2 wanted = Within(value);
    glide.Stop();
    if (!smooth) {
        MoveTo(wanted);
        return End();
    }
    glidesTo = wanted;
    // Steps stay unclamped while the goal is in range, so that a list pulled beyond its end glides
    // back instead of jumping.
    glide = engine::Tween::Run(&owner, "scroll", position, wanted, Smooth, [this, wanted](Vector2 place) {
        // The content may have become shorter meanwhile.
        MoveTo(Within(wanted) == wanted ? place : Within(place));
    });
    glide.OnEnd([this] { End(); });
}

void Scroll::End()
{
    Event event(&owner);
    onScrollEnd.Raise(event);
}

Vector2 Scroll::GetPercent() const
{
    const Vector2 range = GetContentSize() - view;
    return {range.x > 0 ? position.x / range.x : 0, range.y > 0 ? position.y / range.y : 0};
}

void Scroll::SetPercent(Vector2 value, bool smooth)
{
    SetPosition(value * (GetContentSize() - view), smooth);
}

void Scroll::ScrollTo(Ref<Node> child, bool smooth)
{
    if (!child) return;
    const Vector2 begin = child->GetPlace(), end = begin + child->GetSize();
    // Moves no further than needed. With a view of 300 at 0, a child from 400 to 500 gives 200; a
    // child larger than the view shows its beginning, as begin is applied last.
    SetPosition(glm::min(glm::max(position, end - view), begin), smooth);
}

void Scroll::ScrollToBottom(bool smooth)
{
    SetPosition(GetContentSize(), smooth);
}

bool Scroll::IsAtBottom() const
{
    const Vector2 left = GetContentSize() - view - position;
    return left.x < 1 && left.y < 1;
}

int Scroll::GetPage() const
{
    const int axis = way == Way::Across ? 0 : 1;
    const float page = GetViewSize()[axis];
    return page > 0 ? engine::ToInt(std::round(position[axis] / page)) : 0;
}

void Scroll::SetPage(int page, bool smooth)
{
    SetPosition(GetViewSize() * static_cast<float>(page) * Vector2(Moves(0), Moves(1)), smooth);
}

int Scroll::CountPages() const
{
    const int axis = way == Way::Across ? 0 : 1;
    const float page = GetViewSize()[axis];
    // The 0.01 forgives rounding in the layout: 1203 units in pages of 400 are 3 pages, 1210 are
    // 4.
    return page > 0 ? std::max(1, engine::ToInt(std::ceil(GetContentSize()[axis] / page - 0.01f))) : 1;
}

void Scroll::Drag(Vector2 by)
{
    glide.Stop();
    dragged = true;
    // Starts from the slowed place, not from the finger's: 50 units past the beginning from 0 give
    // -20, the next 50 give -28.
    Vector2 wanted = position;
    for (int axis = 0; axis < 2; axis++)
        if (Moves(axis)) wanted[axis] -= by[axis];
    // Beyond its ends it follows more slowly.
    MoveTo(glm::mix(Within(wanted), wanted, wanted == Within(wanted) ? 1.f : 0.4f));
}

void Scroll::Release(Vector2 speed)
{
    dragged = false;
    const Vector2 end = position - speed * Glide * Vector2(Moves(0), Moves(1));
    if (!paged) return SetPosition(end, true);
    const int axis = way == Way::Across ? 0 : 1;
    const float page = std::max(GetViewSize()[axis], 1.f);
    const int now = engine::ToInt(std::round(position[axis] / page));
    // However fast the swipe, it turns one page at most: at 420 with pages of 400, an end of 1500
    // rounds to page 4 but is held to 2.
    SetPage(std::clamp(engine::ToInt(std::round(end[axis] / page)), now - 1, now + 1), true);
}

// Several notches add up while it still moves.
void Scroll::Wheel(float notches)
{
    const bool moves = glide.IsRunning();
    if (paged && moves) return;
    if (paged) return SetPage(GetPage() + (notches > 0 ? -1 : 1), true);
    // Counts from the goal of the running glide: two quick notches from 0 lead to 260, not to 130
    // past wherever it has got to.
    Vector2 wanted = moves ? glidesTo : position;
    wanted[CanMove(1) ? 1 : 0] -= notches * Notch;
    SetPosition(wanted, true);
}

bool Scroll::HasBar(int axis) const
{
    return !paged && Moves(axis) && (axis == 1 || way == Way::Both) && content[axis] > view[axis] + 1;
}

Scroll::Bar Scroll::GetBar(int axis) const
{
    // Needs content larger than the view, or it divides by zero; callers check that first. A view
    // of 400 over 1600 gives a length of 100, and position 600 puts its beginning at 150.
    const float length = std::max(view[axis] * view[axis] / content[axis], 40.f);
    const float passed = std::clamp(position[axis] / (content[axis] - view[axis]), 0.f, 1.f);
    return {passed * (view[axis] - length), length};
}

bool Scroll::Grip(Vector2 place)
{
    const auto isAt = [&](int axis) { return HasBar(axis) && place[1 - axis] >= view[1 - axis] - BarRoom; };
    if (!isAt(0) && !isAt(1)) return false;
    gripped = isAt(1) ? 1 : 0;
    const Bar bar = GetBar(gripped);
    grip = place[gripped] - bar.begin;
    // Beside the bar it comes to the mouse.
    if (grip < 0 || grip > bar.length) grip = bar.length / 2;
    DragBar(place);
    return true;
}

void Scroll::DragBar(Vector2 place)
{
    glide.Stop();
    dragged = true;
    const float range = view[gripped] - GetBar(gripped).length;
    Vector2 wanted = position;
    // The reverse of GetBar: with 300 units of free way, a bar beginning at 150 is halfway. A view
    // no longer than the bar leaves no way, hence the 0.
    wanted[gripped] = range > 0 ? (place[gripped] - grip) / range * (content[gripped] - view[gripped]) : 0;
    MoveTo(Within(wanted));
}

void Scroll::DrawBars(engine::Canvas& canvas) const
{
    const engine::Colour colour{1, 1, 1, dragged ? 0.55f : 0.28f};
    if (HasBar(1)) {
        const Bar bar = GetBar(1);
        canvas.Fill({view.x - 10, bar.begin + 3, 6, bar.length - 6}, colour, 3);
    }
    if (HasBar(0) || (dragged && !paged && Moves(0) && content.x > view.x + 1)) {
        const Bar bar = GetBar(0);
        canvas.Fill({bar.begin + 3, view.y - 10, bar.length - 6, 6}, colour, 3);
    }
}

}
