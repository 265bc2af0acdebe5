/*
 * Keeps a node's place, size, look and visibility, converts points between its own space, its
 * parent's and the stage, and draws it. A change of placing only marks the node and what is above
 * it as stale, through Resize; GetPlace, GetSize and the conversions call Layout::Settle before
 * they read. A member of a group has its place relative to the group, so conversions, drawing and
 * visibility walk through the groups before they come to the parent. Transform describes for the
 * canvas the same mapping as ToParent and FromParent for points, so a change to one needs the same
 * change in the others.
 */
#include "toolkit/stage/Node.h"

#include "engine/draw/Canvas.h"
#include "toolkit/design/Package.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Gears.h"
#include "toolkit/stage/Group.h"
#include "toolkit/stage/Layout.h"
#include "toolkit/stage/Missing.h"
#include "toolkit/stage/Stage.h"
#include "toolkit/stage/Touch.h"

#include <algorithm>
#include <cmath>

namespace ui {

namespace {

constexpr float Radians = 3.14159265f / 180;

}

// Constructor and destructor are here because Gears is only declared in the header, and its
// unique_ptr needs the whole type to delete it.
Node::Node() = default;
Node::~Node() = default;

void Node::Destroy()
{
    RemoveFromParent();
    Owner().Destroy();
}

void Node::OnDestroy()
{
    // A parent that is being destroyed itself isn't told to drop the node.
    if (parent && parent->IsAlive()) parent->Drop(*this);
}

Ref<Container> Node::GetParent() const
{
    return parent;
}

int Node::GetIndex() const
{
    if (!parent) return -1;
    const auto& all = parent->Children();
    const auto found = std::ranges::find(all, this);
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

void Node::SetIndex(int index)
{
    // Adding a child again at another index is how it moves; without a parent nothing happens.
    if (parent) parent->AddChild(this, index);
}

void Node::RemoveFromParent()
{
    if (parent) parent->RemoveChild(this);
}

Ref<Group> Node::GetGroup() const
{
    return group;
}

void Node::SetGroup(Ref<Group> value)
{
    // Resize follows the group upwards, so it runs twice: first for the chain that the node
    // leaves, then for the one that it joins. With only one of them, the old or the new group
    // would keep a layout that is out of date.
    Resize();
    group = value.Get();
    Resize();
    UpdateActive();
}

void Node::CopyPlacing(const Node& from)
{
    SetGroup(from.group);
    placing = from.placing;
    shift = from.shift;
    Resize();
}

Node* Node::Above() const
{
    // The group comes first, as it lies between the node and the parent; the walk reaches the
    // parent from the outermost group.
    return group ? static_cast<Node*>(group) : parent;
}

void Node::Resize()
{
    Forget();
    // Above a stale node everything is stale already, so the walk can stop at the first one that
    // it meets. Whoever marks a node without going through here breaks that rule, and later
    // changes would not reach the top.
    for (Node* above = Above(); above && !above->stale; above = above->Above())
        above->Forget();
}

void Node::Forget()
{
    stale = true;
    // A width of -1 marks both remembered measurements as empty, as at the start.
    measured[0].width = measured[1].width = -1;
}

Vector2 Node::GetPlace() const
{
    Layout::Settle(*this);
    // Only the offsets of the groups are added; their scale and rotation count in ToParent but not
    // here.
    Vector2 sum = place + shift;
    for (const Node* above = group; above; above = above->group)
        sum += above->place + above->shift;
    return sum;
}

void Node::SetPlace(Vector2 wanted)
{
    // The place from the layout stays, and the shift takes up the difference. With a place of 10
    // and a shift of 5, asking for 40 adds 25 to the shift: 10 + 30 = 40.
    shift += Finite(wanted) - GetPlace();
}

Vector2 Node::GetSize() const
{
    Layout::Settle(*this);
    return size;
}

void Node::SetSize(Vector2 wanted)
{
    // Below zero would mean that the size follows from the content, so a negative size becomes 0.
    wanted = glm::max(Finite(wanted), Vector2(0));
    if (placing.size == wanted) return;
    // What filled its place so far stays where it began.
    if (placing.size.x < 0 && placing.across == Placing::Anchor::None) placing.across = Placing::Anchor::Start;
    if (placing.size.y < 0 && placing.down == Placing::Anchor::None) placing.down = Placing::Anchor::Start;
    placing.size = wanted;
    Resize();
}

void Node::SetWidth(float width)
{
    if (placing.size.x < 0 && placing.across == Placing::Anchor::None) placing.across = Placing::Anchor::Start;
    placing.size.x = std::max(Finite(width), 0.f);
    Resize();
}

void Node::SetHeight(float height)
{
    if (placing.size.y < 0 && placing.down == Placing::Anchor::None) placing.down = Placing::Anchor::Start;
    placing.size.y = std::max(Finite(height), 0.f);
    Resize();
}

void Node::SetPlacing(const Placing& value)
{
    placing = value;
    Resize();
}

void Node::SetScale(Vector2 value)
{
    scale = Finite(value);
}

void Node::SetRotation(float degrees)
{
    rotation = Finite(degrees);
}

void Node::SetTurn(float degrees)
{
    turn = Finite(degrees);
}

void Node::SetPivot(Vector2 value)
{
    pivot = Finite(value);
}

void Node::SetAlpha(float value)
{
    alpha = std::clamp(Finite(value), 0.f, 1.f);
}

void Node::SetVisible(bool value)
{
    if (visible == value) return;
    visible = value;
    UpdateShown();
}

bool Node::IsShown() const
{
    // Goes up through groups and parents until it finds the root of a host, where the object above
    // the root decides. A chain that ends without a hosted root is not on any stage, and so not
    // shown.
    for (const Node* above = this; above; above = above->Above()) {
        if (!above->visible || above->hiddenByPage || above->alpha == 0) return false;
        if (above->hosted) return above->Owner().Parent() ? above->Owner().Parent()->IsActive() : true;
    }
    return false;
}

void Node::SetEnabled(bool value)
{
    enabled = value;
}

void Node::SetGrey(bool value)
{
    grey = value;
}

void Node::ShowOn(Ref<Controller> controller, int page)
{
    // Replaces all earlier conditions: after two calls only the second controller and page count.
    Gears::Of(*this).displays = {{controller, {page}}};
    controller->Bind(*this);
    Gears::UpdateDisplay(*this);
}

void Node::ShowOnAllPages()
{
    if (gears) gears->displays.clear();
    Gears::UpdateDisplay(*this);
}

void Node::UpdateShown()
{
    if (Node* above = Above()) above->Resize();
    UpdateActive();
}

void Node::UpdateActive()
{
    // Alpha is left out: a node faded to 0 keeps its object active, although IsShown says false.
    // Of what lies above, only the groups are asked for their flags here, as they are not the
    // parent.
    bool shown = settled && visible && !hiddenByPage && (parent || hosted);
    for (const Node* above = group; above; above = above->group)
        shown = shown && above->visible && !above->hiddenByPage;
    if (IsAlive()) Owner().SetActive(shown);
}

Vector2 Node::ToParent(Vector2 local) const
{
    Layout::Settle(*this);
    // Scales about the pivot, narrows the width by the cosine of the turn, rotates, and then
    // moves. For a size of 100 by 50, the pivot in the middle, a scale of 2 and a place of (10,
    // 10), the corner (0, 0) becomes (-50, -25), then (-100, -50), and ends at (-40, -15).
    const Vector2 middle = pivot * size;
    Vector2 point = (local - middle) * scale;
    point.x *= std::cos(turn * Radians);
    const float sine = std::sin(rotation * Radians), cosine = std::cos(rotation * Radians);
    point = Vector2(point.x * cosine - point.y * sine, point.x * sine + point.y * cosine) + middle + place + shift;
    return group ? group->ToParent(point) : point;
}

Vector2 Node::FromParent(Vector2 point) const
{
    Layout::Settle(*this);
    // Undoes ToParent in reverse order: the groups from the outermost inwards, then the move, the
    // rotation with the opposite angle and last the scale.
    if (group) point = group->FromParent(point);
    const Vector2 middle = pivot * size;
    point -= middle + place + shift;
    const float sine = std::sin(rotation * Radians), cosine = std::cos(rotation * Radians);
    point = Vector2(point.x * cosine + point.y * sine, point.y * cosine - point.x * sine);
    const Vector2 whole = scale * Vector2(std::cos(turn * Radians), 1);
    // What has no width or height can't be met anywhere.
    if (whole.x == 0 || whole.y == 0) return {-1, -1};
    return point / whole + middle;
}

Vector2 Node::ToStage(Vector2 local) const
{
    const Vector2 above = ToParent(local);
    // GetInside leads from the space of the children to that of the parent itself; FromStage takes
    // it off again. Without a parent the Stage does the last step.
    return parent ? parent->ToStage(above + parent->GetInside()) : Stage::FromRoot(*this, above);
}

Vector2 Node::FromStage(Vector2 point) const
{
    return FromParent(parent ? parent->FromStage(point) - parent->GetInside() : Stage::ToRoot(*this, point));
}

Rect Node::OnStage() const
{
    const Vector2 a = ToStage({0, 0}), b = ToStage(GetSize());
    // A negative scale can swap the corners, so they are sorted to keep width and height from
    // going below zero.
    const Vector2 from = glm::min(a, b), to = glm::max(a, b);
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

void Node::Click()
{
    Event event(this);
    event.place = ToStage(GetSize() * 0.5f);
    Touch::Click(*this, event);
}

// The comma operator makes the change first and then gives true. Branches that write to placing
// directly have to call Resize themselves. A negative size, width or height is kept here, where
// SetSize would make it 0, so a design can ask for the size of the content.
bool Node::Set(std::string_view attribute, const std::string& value)
{
    using enum Placing::Anchor;
    if (attribute == "id") return id = value, true;
    if (attribute == "name") return SetName(value), true;
    if (attribute == "grow") return placing.grow = ReadNumber(value), Resize(), true;
    if (attribute == "firm") return placing.firm = ReadBool(value), Resize(), true;
    if (attribute == "size") return placing.size = ReadPair(value), Resize(), true;
    if (attribute == "width") return placing.size.x = ReadNumber(value), Resize(), true;
    if (attribute == "height") return placing.size.y = ReadNumber(value), Resize(), true;
    if (attribute == "min") return placing.least = ReadPair(value), Resize(), true;
    if (attribute == "x") {
        // An offset needs a side to count from. Start is taken only where no anchor is set, so one
        // that is there already stays.
        if (placing.across == None) placing.across = Start;
        return placing.offset.x = ReadNumber(value), Resize(), true;
    }
    if (attribute == "y") {
        if (placing.down == None) placing.down = Start;
        return placing.offset.y = ReadNumber(value), Resize(), true;
    }
    if (attribute == "at") return Layout::ReadAnchors(value, placing), Resize(), true;
    if (attribute == "alpha") return SetAlpha(ReadNumber(value)), true;
    if (attribute == "visible") return SetVisible(ReadBool(value)), true;
    if (attribute == "touchable") return SetTouchable(ReadBool(value)), true;
    if (attribute == "apart") return apart = ReadBool(value), true;
    if (attribute == "enabled") return SetEnabled(ReadBool(value)), true;
    if (attribute == "grey") return SetGrey(ReadBool(value)), true;
    if (attribute == "scale") return SetScale(ReadPair(value)), true;
    if (attribute == "rotation") return SetRotation(ReadNumber(value)), true;
    if (attribute == "pivot") return SetPivot(ReadPair(value)), true;
    if (attribute == "tooltip") return SetTooltip(Package::Translate(value)), true;
    if (attribute == "data") return data = value, true;
    if (attribute == "text") return SetText(Package::Translate(value)), true;
    if (attribute == "icon") return SetIcon(Package::Resolve(value, package)), true;
    return false;
}

void Node::SetText(const std::string& text)
{
    // Only a text that would get lost is told; clearing the text of a kind that has none passes
    // quietly.
    if (!text.empty()) Missing::Tell(*this, "place for the text", text);
}

void Node::SetIcon(const std::string& address)
{
    if (!address.empty()) Missing::Tell(*this, "place for the icon", address);
}

Vector2 Node::Measure(float)
{
    return {0, 0};
}

bool Node::TakesTouches() const
{
    return !tooltip.empty() || !onClick.IsEmpty() || !onDoubleClick.IsEmpty() || !onLongPress.IsEmpty() ||
           !onSwipe.IsEmpty() || !onPinch.IsEmpty() || !onTouchBegin.IsEmpty() || !onTouchMove.IsEmpty() ||
           !onTouchEnd.IsEmpty();
}

bool Node::CanBeTouched() const
{
    // Asks the node and its groups, but not the parent.
    for (const Node* each = this; each; each = each->group)
        if (!each->visible || each->hiddenByPage || !each->touchable || !each->enabled) return false;
    return true;
}

Node* Node::Hit(Vector2 point)
{
    return Rect{0, 0, size.x, size.y}.Contains(point) && TakesTouches() ? this : nullptr;
}

// From the space of its group or parent to its own.
void Node::Transform(engine::Canvas& canvas) const
{
    // Each canvas call works within the space of the one before, so the order is the reverse of
    // the steps in ToParent. Without scale, turn and rotation the pivot cancels out and one move
    // is enough.
    const Vector2 middle = pivot * size;
    const Vector2 whole = scale * Vector2(std::cos(turn * Radians), 1);
    if (rotation == 0 && whole == Vector2(1, 1)) {
        canvas.Move(place + shift);
    } else {
        canvas.Move(place + shift + middle);
        if (rotation != 0) canvas.Rotate(rotation);
        canvas.Scale(whole);
        canvas.Move(-middle);
    }
    // Out of focus: without a copy of the picture, dim and pale tells the same.
    const float dim = 1 - 0.55f * std::min(filter.blur * 5, 1.f);
    // A blur of 0.1 gives a dim of 0.725; from 0.2 on it stays at 0.45. The alpha of the tint
    // isn't dimmed.
    const Colour tint{filter.tint.r * dim, filter.tint.g * dim, filter.tint.b * dim, filter.tint.a};
    if (alpha != 1) canvas.Alpha(alpha);
    if (tint != Colour()) canvas.Tint(tint);
    if (grey || !enabled) canvas.Grey();
}

void Node::DrawInParent(engine::Canvas& canvas)
{
    if (!visible || hiddenByPage || alpha == 0) return;
    // Groups are collected from the innermost outwards and applied the other way round, as each
    // transform starts in the space of the group above it. One hidden group, or one with an alpha
    // of 0, ends the drawing before anything is pushed.
    Node* groups[16];
    int depth = 0;
    for (Node* above = group; above && depth < 16; above = above->group) {
        if (!above->visible || above->hiddenByPage || above->alpha == 0) return;
        groups[depth++] = above;
    }
    canvas.Push();
    while (depth > 0)
        groups[--depth]->Transform(canvas);
    Transform(canvas);
    Draw(canvas);
    canvas.Pop();
}

}
