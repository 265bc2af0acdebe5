/*
 * Keeps a node's ordered list of children and runs what acts on it: pages, transitions, flow and
 * scrolling. AddChild and Add bring a node in through Adopt, RemoveChild takes it out through
 * Drop, and both ways call Resize; Layout then places the children through Measure and Arranged.
 * Draw runs over the list from first to last and Hit from last to first, both shifted by
 * GetInside, so that what is seen and what is touched agree.
 */
#include "toolkit/stage/Container.h"

#include "engine/draw/Canvas.h"
#include "toolkit/design/Theme.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Gears.h"
#include "toolkit/stage/Group.h"
#include "toolkit/stage/Layout.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace ui {

Container::Container() = default;
Container::~Container() = default;

void Container::OnDestroy()
{
    Node::OnDestroy();
    // One of them may be telling its pages just now: their memory goes with this one's.
    for (const auto& each : controllers)
        each->EndRefs();
    for (const auto& each : transitions)
        each->EndRefs();
}

const std::vector<Node*>& Container::Children() const
{
    // The list is swept only when engine::Life::ended has changed since the last look. A sweep
    // shrinks the vector even though the method is const, so don't call this while iterators into
    // children are in use.
    if (std::exchange(looked, engine::Life::ended) != engine::Life::ended)
        std::erase_if(children, [](Node* each) { return !each->IsAlive(); });
    return children;
}

Ref<Node> Container::GetChild(int index) const
{
    const auto& all = Children();
    return index >= 0 && index < std::ssize(all) ? all[index] : nullptr;
}

Node* Container::Find(std::string_view name) const
{
    for (Node* each : Children())
        if (each->GetName() == name) return each;
    return nullptr;
}

Ref<Node> Container::GetChildById(std::string_view id) const
{
    for (Node* each : Children())
        if (each->GetId() == id) return each;
    return {};
}

std::vector<Ref<Node>> Container::GetChildrenBeginning(std::string_view name) const
{
    std::vector<Ref<Node>> found;
    for (Node* each : Children())
        if (each->GetName().starts_with(name)) found.push_back(each);
    return found;
}

void Container::AddChild(Ref<Node> child, int index)
{
    // Putting a node into itself or into one of its own descendants would close a circle of
    // parents, and a walk upwards like this one would never end.
    for (const Node* above = this; above; above = above->parent)
        if (above == child.Address()) throw std::invalid_argument("a node can't be put into itself");
    // The child leaves the list before the index is used, so the index counts the others: with A,
    // B, C, moving A to 2 gives B, C, A.
    if (child->parent == this) {
        // A step to another place among the same children.
        std::erase(children, &*child);
    } else {
        if (child->parent) child->parent->RemoveChild(child);
        // A list's row that is put elsewhere by hand is none of its pool any more.
        child->pooledAs = nullptr;
        child->Owner().SetParent(&Owner());
    }
    Adopt(*child, index);
    if (child->settled)
        child->UpdateActive();
    else
        Stage::SettleLater(child);
}

void Container::Adopt(Node& child, int index)
{
    // Swept first, so that the index is clamped against living children: with three of them, -1
    // becomes 0 and 9 becomes 3.
    const auto& all = Children();
    children.insert(children.begin() + std::clamp<ptrdiff_t>(index, 0, std::ssize(all)), &child);
    child.parent = this;
    child.Resize();
    Resize();
}

void Container::Add(Node& made, int index)
{
    Adopt(made, index);
    made.settled = true;
    made.UpdateActive();
}

void Container::Drop(Node& child)
{
    // Its group closes up too.
    child.Resize();
    std::erase(children, &child);
    // The members of a removed group stay here and pass to the group around it, or to none, so
    // that they don't point to a group outside this list.
    if (dynamic_cast<Group*>(&child))
        for (Node* each : children)
            if (each->group == &child) each->group = child.group;
    child.parent = nullptr;
    child.group = nullptr;
}

void Container::RemoveChild(Ref<Node> child)
{
    if (!child || child->parent != this) return;
    Drop(*child);
    child->UpdateActive();
    // The ref is asked again because UpdateActive may have ended the child.
    if (child) child->Owner().SetParent({});
}

void Container::RemoveChildren()
{
    // RemoveChild erases from children, so the loop needs a copy.
    for (Node* each : std::vector(Children()))
        RemoveChild(each);
}

Ref<Controller> Container::GetController(std::string_view name) const
{
    for (const auto& each : controllers)
        if (each->GetName() == name) return each.get();
    Missing::Tell(*this, "controller", name);
    // Made once and never deleted, so refs to it stay valid. It has no owner, which keeps Select
    // from logging, and it is shared by all who ask in vain.
    static Controller& standIn = *new Controller(nullptr, "missing");
    return &standIn;
}

Ref<Controller> Container::GetController(int index) const
{
    return index >= 0 && index < std::ssize(controllers) ? controllers[index].get() : nullptr;
}

bool Container::HasController(std::string_view name) const
{
    return std::ranges::any_of(controllers, [&](const auto& each) { return each->GetName() == name; });
}

Ref<Controller> Container::AddController(std::string name)
{
    // Held by pointer, so a growing vector doesn't move a controller that others refer to.
    return controllers.emplace_back(std::make_unique<Controller>(this, std::move(name))).get();
}

Ref<Transition> Container::GetTransition(std::string_view name) const
{
    for (const auto& each : transitions)
        if (each->GetName() == name) return each.get();
    Missing::Tell(*this, "transition", name);
    static Transition& standIn = *new Transition(nullptr, nullptr);
    return &standIn;
}

bool Container::HasTransition(std::string_view name) const
{
    return std::ranges::any_of(transitions, [&](const auto& each) { return each->GetName() == name; });
}

void Container::SetFlow(const Flow& value)
{
    flow = value;
    Resize();
}

bool Container::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "look") {
        skin = Theme::FindSkin(value);
        if (!skin) throw std::invalid_argument("the theme has no look \"" + value + '"');
        return true;
    }
    if (attribute == "scroll") {
        scroll = std::make_unique<Scroll>(*this, ReadWord<Scroll::Way>(value, {"across", "down", "both"}));
        return Resize(), true;
    }
    if (attribute == "paged") {
        if (!scroll) throw std::invalid_argument("\"paged\" needs \"scroll\" before it");
        return scroll->SetPaged(ReadBool(value)), true;
    }
    if (attribute == "clip") return clips = ReadBool(value), true;
    if (attribute == "opaque") return opaque = ReadBool(value), true;
    if (flow.Set(attribute, value)) return Resize(), true;
    return Node::Set(attribute, value);
}

Vector2 Container::Measure(float width)
{
    return Layout::Measure(flow, *this, nullptr, width);
}

void Container::Arranged()
{
    Layout::Arrange(flow, *this, nullptr, scroll ? scroll->Fit(size) : size);
}

Vector2 Container::GetInside() const
{
    return scroll ? -scroll->GetPosition() : Vector2(0);
}

void Container::DrawBack(engine::Canvas& canvas)
{
    if (skin) skin->Draw(canvas, {0, 0, size.x, size.y});
}

void Container::Draw(engine::Canvas& canvas)
{
    DrawBack(canvas);
    const bool cut = clips || scroll;
    if (cut) {
        canvas.Push();
        canvas.Clip({0, 0, size.x, size.y});
        canvas.Move(GetInside());
    }
    // By index, with the size read anew and the dead skipped, so that the loop holds even if the
    // list changes while a child is drawn.
    for (size_t i = 0; i < children.size(); i++) {
        Node& child = *children[i];
        if (!child.IsAlive()) continue;
        // A grouped child's place counts from its group, not from here, so only ungrouped ones can
        // be tested against the visible area.
        if (scroll && !child.group &&
            !canvas.Shows({child.place.x + child.shift.x, child.place.y + child.shift.y, child.size.x, child.size.y}))
            continue;
        child.DrawInParent(canvas);
    }
    // Popped before the bars are drawn, as they stay still while the children scroll.
    if (cut) canvas.Pop();
    if (scroll) scroll->DrawBars(canvas);
}

// Between the rows of a list that shows nothing itself, a touch is meant for what lies below, unless it can scroll.
bool Container::TakesTouches() const
{
    const bool scrolls = scroll && (scroll->CanMove(0) || scroll->CanMove(1));
    return skin || scrolls || opaque || Node::TakesTouches();
}

Node* Container::Hit(Vector2 point)
{
    if ((clips || scroll) && !Rect{0, 0, size.x, size.y}.Contains(point)) return nullptr;
    // Scrolled by 30, a touch at 10 means 40 among the children.
    const Vector2 inside = point - GetInside();
    // What is drawn last lies on top, so it is asked first.
    for (size_t i = children.size(); i-- > 0;) {
        Node& child = *children[i];
        if (!child.IsAlive() || !child.CanBeTouched()) continue;
        if (Node* hit = child.Hit(child.FromParent(inside))) return hit;
    }
    return Node::Hit(point);
}

}
