#include "toolkit/stage/Scroll.h"

#include "engine/draw/Canvas.h"
#include "toolkit/stage/Component.h"
#include "toolkit/stage/Layout.h"

#include <algorithm>
#include <cmath>

namespace ui {

namespace {

constexpr float Smooth = 0.3f;
// How far a released finger's speed still carries, in seconds.
constexpr float Glide = 0.35f;
// Beside the rows of a list that is longer than its view.
constexpr float BarRoom = 16;

}

Vector2 Scroll::Fit(Vector2 size)
{
    view = size;
    float width = way == Way::Down ? view.x : Flow::Unlimited;
    Vector2 natural = Layout::Measure(owner.GetFlow(), owner, nullptr, width);
    if (way == Way::Down && !paged && natural.y > view.y + 1) {
        width -= std::max(BarRoom - owner.GetFlow().padding[2], 0.f);
        natural = Layout::Measure(owner.GetFlow(), owner, nullptr, width);
    }
    content = glm::max(natural, view);
    if (way == Way::Down) content.x = width;
    if (way == Way::Across) content.y = view.y;
    position = Within(position);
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
    return page > 0 ? std::max(1, engine::ToInt(std::ceil(GetContentSize()[axis] / page - 0.01f))) : 1;
}

void Scroll::Drag(Vector2 by)
{
    glide.Stop();
    dragged = true;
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
    SetPage(std::clamp(engine::ToInt(std::round(end[axis] / page)), now - 1, now + 1), true);
}

void Scroll::DrawBars(engine::Canvas& canvas) const
{
    if (paged) return;
    const engine::Colour colour{1, 1, 1, dragged ? 0.55f : 0.28f};
    if (Moves(1) && content.y > view.y + 1) {
        const float length = std::max(view.y * view.y / content.y, 40.f);
        const float place = std::clamp(position.y / (content.y - view.y), 0.f, 1.f) * (view.y - length);
        canvas.Fill({view.x - 10, place + 3, 6, length - 6}, colour, 3);
    }
    // Rows that move across leave no room for it: it shows with the finger.
    if ((dragged || way == Way::Both) && Moves(0) && content.x > view.x + 1) {
        const float length = std::max(view.x * view.x / content.x, 40.f);
        const float place = std::clamp(position.x / (content.x - view.x), 0.f, 1.f) * (view.x - length);
        canvas.Fill({place + 3, view.y - 10, length - 6, 6}, colour, 3);
    }
}

}
