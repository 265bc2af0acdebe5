#include "toolkit/stage/Touch.h"

#include "engine/Clock.h"
#include "engine/draw/Window.h"
#include "toolkit/stage/Container.h"
#include "toolkit/stage/Host.h"
#include "toolkit/stage/Stage.h"

#include <algorithm>
#include <cmath>

namespace ui {

using engine::Clock;

namespace {

// How far a resting finger may tremble, in units of the stage.
constexpr float Tremble = 18;
constexpr double DoubleClickSeconds = 0.35;
// Nobody has read by then which window has come under his finger.
constexpr double HasteSeconds = 0.8;
constexpr double PressRepeatSeconds = 0.1;
// A speed needs a way of some length.
constexpr double SpeedSeconds = 0.01;

using Chain = std::vector<Ref<Node>>;
using SignalOf = Signal Node::*;

// The node and its parents, as they are now: handlers may change them.
Chain ChainOf(Node* node)
{
    Chain chain;
    for (; node; node = node->GetParent().Get())
        chain.push_back(node);
    return chain;
}

// Tells one after the other until one stops it.
template <class Told>
void Climb(const Chain& chain, Event& event, Told&& told)
{
    for (const Ref<Node>& each : chain) {
        if (!each) continue;
        event.sender = each;
        told(*each);
        if (event.IsStopped()) return;
    }
}

Ref<Node> FindListener(const Chain& chain, SignalOf signal)
{
    for (const Ref<Node>& each : chain)
        if (each && !((*each).*signal).IsEmpty()) return each;
    return {};
}

void Tell(const Ref<Node>& node, SignalOf signal, Event event, Event::Phase phase)
{
    if (!node) return;
    event.sender = node;
    event.phase = phase;
    ((*node).*signal).Raise(event);
}

struct LastTap {
    Ref<Node> node, window;
    Vector2 place{};
    double time = -1;
    int clicks = 0;
};
LastTap lastTap;

// The ground of a list that shows nothing itself takes touches only to scroll: a tap there is for what lies below.
Ref<Node> MeantBy(const Ref<Node>& touched, Vector2 place)
{
    const auto list = touched.As<Container>();
    if (!list || !list->GetScroll() || !list->ShowsNothing() || !list->onClick.IsEmpty()) return touched;
    list->SetTouchable(false);
    const Ref<Node> below = MeantBy(Stage::NodeAt(place), place);
    list->SetTouchable(true);
    return below;
}

// A map is one of its own, below the buttons that lie over it, and so is a page that stands apart.
Ref<Node> WindowOf(const Ref<Node>& node)
{
    const Chain chain = ChainOf(node.Get());
    for (const Ref<Node>& each : chain)
        if (each->apart || !each->onPinch.IsEmpty()) return each;
    return chain.back();
}

// It lies over what the player taps on, and has no button.
bool IsSignForWaiting(const Ref<Node>& node)
{
    const Ref<Host> host = node->Owner().GetAbove<Host>();
    return host && host->GetDepth() == Depth::Loading && !FindListener(ChainOf(node.Get()), &Node::onClick);
}

// 2 is the second one of a double click. A tap that meets another window than the last click did just before is none.
int CountClicks(const Ref<Node>& node, Vector2 place, double time)
{
    const Ref<Node> window = IsSignForWaiting(node) ? lastTap.window : WindowOf(node);
    const double passed = glm::distance(place, lastTap.place) < 2 * Tremble ? time - lastTap.time : HasteSeconds;
    if (passed < HasteSeconds && window != lastTap.window) return 0;
    const bool again = lastTap.node == node && lastTap.clicks == 1 && passed < DoubleClickSeconds;
    lastTap = {node, window, place, time, again ? 2 : 1};
    return lastTap.clicks;
}

}

struct Touch::Finger {
    int id;
    Chain chain;
    Vector2 began{}, last{}, moved{}, speed{};
    double beganAt = 0, movedAt = 0, pressedAt = 0;
    // Where and when the speed was last taken.
    Vector2 passed{};
    double passedAt = 0;
    bool strayed = false, kept = false;
    // What has become of the touch.
    Ref<Node> pressed, swiped, pinched;
    Ref<Container> scrolled;
    // The list whose bar it holds.
    Ref<Container> gripped;
    // The touched row stands for something else now, or is gone.
    bool refilled = false;

    bool MayClick() const { return !refilled && !pressed && !swiped && !pinched && !scrolled; }
};

std::vector<Touch::Finger> Touch::fingers;
Vector2 Touch::lastPlace{};

Touch::Finger* Touch::Find(int finger)
{
    const auto found = std::ranges::find(fingers, finger, &Finger::id);
    return found == fingers.end() ? nullptr : &*found;
}

Event Touch::MakeEvent(const Finger& finger)
{
    Event event(finger.chain.empty() ? Ref<Node>() : finger.chain.front());
    event.finger = finger.id;
    event.place = finger.last;
    event.moved = finger.moved;
    return event;
}

void Touch::Refill(const Node& row)
{
    for (Finger& finger : fingers)
        finger.refilled |= std::ranges::find(finger.chain, &row, &Ref<Node>::Address) != finger.chain.end();
}

// A bar is too narrow for a finger, which pushes the rows instead.
Ref<Container> Touch::GripBar(const Chain& chain, int finger, Vector2 place)
{
    if (finger != engine::InputEvent::Mouse) return {};
    for (const Ref<Node>& each : chain)
        if (const auto list = each.As<Container>(); list && list->GetScroll())
            if (list->GetScroll()->Grip(list->FromStage(place))) return list;
    return {};
}

void Touch::Begin(int finger, Vector2 place, double time)
{
    Cancel(finger);
    lastPlace = place;
    Finger begun{finger, ChainOf(Stage::NodeAt(place).Get()), place, place};
    begun.passed = place;
    begun.beganAt = begun.movedAt = begun.passedAt = time;
    begun.gripped = GripBar(begun.chain, finger, place);
    // The rest of this touch is for the bar alone.
    if (begun.gripped) begun.chain.clear();
    fingers.push_back(begun);

    Event event = MakeEvent(begun);
    Climb(begun.chain, event, [&](Node& node) {
        node.TouchBegan(event);
        node.onTouchBegin.Raise(event);
    });
    if (Finger* now = Find(finger)) now->kept = event.IsKept();
}

namespace {

// The first above the touched node that can scroll the way the finger goes.
Ref<Container> FindScroll(const Chain& chain, Vector2 way)
{
    const int axis = std::abs(way.x) > std::abs(way.y) ? 0 : 1;
    for (const Ref<Node>& each : chain)
        if (auto container = each.As<Container>(); container && container->GetScroll())
            if (container->GetScroll()->CanMove(axis)) return container;
    return {};
}

}

void Touch::Move(int id, Vector2 place, double time)
{
    // It may have rested until now.
    if (Finger* resting = Find(id)) Press(*resting, time);
    Finger* finger = Find(id);
    if (!finger || place == finger->last) return;
    lastPlace = place;
    finger->moved = place - finger->last;
    finger->last = place;
    finger->movedAt = time;
    if (const double seconds = time - finger->passedAt; seconds > SpeedSeconds) {
        const Vector2 speed = (place - finger->passed) / static_cast<float>(seconds);
        finger->speed = glm::mix(finger->speed, speed, 0.5f);
        finger->passed = place;
        finger->passedAt = time;
    }
    if (finger->gripped) return finger->gripped->GetScroll()->DragBar(finger->gripped->FromStage(place));
    const Event event = MakeEvent(*finger);
    Finger* const other = FindPinching(*finger);

    const bool strays = !finger->strayed && glm::distance(place, finger->began) > Tremble;
    if (strays) {
        finger->strayed = true;
        // A list goes along with the finger. Its rows are swiped across.
        if (!finger->kept) finger->scrolled = FindScroll(finger->chain, place - finger->began);
        if (!finger->scrolled && !finger->pinched && !other)
            finger->swiped = FindListener(finger->chain, &Node::onSwipe);
    }

    // A handler may end the touch: nothing of it is used after it was told.
    const Ref<Node> swiped = other ? Ref<Node>() : finger->swiped;
    const Ref<Container> scrolled = finger->scrolled;
    const Chain chain = finger->chain;
    const Vector2 moved = strays ? place - finger->began : finger->moved;
    if (other) Pinch(*finger, *other);
    if (swiped) Tell(swiped, &Node::onSwipe, event, strays ? Event::Phase::Begin : Event::Phase::Move);
    if (scrolled) scrolled->GetScroll()->Drag(moved);
    Event told = event;
    Climb(chain, told, [&](Node& node) {
        node.TouchMoved(told);
        node.onTouchMove.Raise(told);
    });
}

// The other finger on a node that listens for two.
Touch::Finger* Touch::FindPinching(const Finger& moving)
{
    const Ref<Node> node = FindListener(moving.chain, &Node::onPinch);
    const auto found = std::ranges::find_if(fingers, [&](const Finger& other) {
        return node && &other != &moving && FindListener(other.chain, &Node::onPinch) == node;
    });
    return found == fingers.end() ? nullptr : &*found;
}

void Touch::Pinch(Finger& moving, Finger& other)
{
    const float before = glm::distance(moving.last - moving.moved, other.last);
    const float after = glm::distance(moving.last, other.last);
    if (before < 1 || after < 1) return;
    const Ref<Node> node = FindListener(moving.chain, &Node::onPinch);
    Event event = MakeEvent(moving);
    event.place = (moving.last + other.last) * 0.5f;
    event.scale = after / before;
    const bool begins = !moving.pinched;
    const Ref<Node> swiped[] = {std::exchange(moving.swiped, {}), std::exchange(other.swiped, {})};
    moving.pinched = other.pinched = node;
    Event end = event;
    end.isCutShort = true;
    for (const Ref<Node>& each : swiped)
        Tell(each, &Node::onSwipe, end, Event::Phase::End);
    Tell(node, &Node::onPinch, event, begins ? Event::Phase::Begin : Event::Phase::Move);
}

void Touch::End(int finger, Vector2 place, double time)
{
    Move(finger, place, time);
    Finish(finger, time, true);
}

void Touch::Cancel(int finger)
{
    Finish(finger, Clock::RealMoment(), false);
}

void Touch::Finish(int id, double time, bool mayClick)
{
    Finger* found = Find(id);
    if (!found) return;
    const Finger finger = std::move(*found);
    fingers.erase(fingers.begin() + (found - fingers.data()));
    Event event = MakeEvent(finger);
    event.isCutShort = !mayClick;
    const bool isTap = mayClick && finger.MayClick() && !finger.chain.empty();
    const Ref<Node> touched = isTap ? finger.chain.front() : Ref<Node>();

    if (finger.gripped) finger.gripped->GetScroll()->Release(Vector2(0));
    if (finger.scrolled) {
        const bool rested = time - finger.movedAt > 0.1;
        finger.scrolled->GetScroll()->Release(rested ? Vector2(0) : finger.speed);
    }
    Tell(finger.swiped, &Node::onSwipe, event, Event::Phase::End);
    Event released = event;
    released.clicks = mayClick && !finger.strayed && !finger.pinched;
    Tell(finger.pressed, &Node::onLongPress, released, Event::Phase::End);
    if (finger.pinched && !finger.chain.empty()) {
        Tell(finger.pinched, &Node::onPinch, event, Event::Phase::End);
        // The finger that stays means nothing any more.
        for (Finger& other : fingers)
            if (other.pinched == finger.pinched) other.chain.clear();
    }

    Event end = event;
    Climb(finger.chain, end, [&](Node& node) {
        node.TouchEnded(end);
        node.onTouchEnd.Raise(end);
    });
    if (!touched) return;

    // The finger has to lift over what it touched.
    if (finger.strayed && Stage::NodeAt(finger.last) != touched) return;
    const Ref<Node> node = MeantBy(touched, finger.last);
    if (!node) return;
    Event click = event;
    click.clicks = CountClicks(node, finger.last, time);
    if (click.clicks == 0) return;
    Stage::ShowTooltip(ChainOf(node.Get()));
    Click(*node, click);
}

void Touch::Click(Node& node, Event& event)
{
    event.origin = &node;
    const Chain chain = ChainOf(&node);
    Climb(chain, event, [&](Node& each) {
        each.Clicked(event);
        if (each.IsAlive()) each.onClick.Raise(event);
        if (event.clicks == 2 && each.IsAlive()) each.onDoubleClick.Raise(event);
    });
}

void Touch::Forget()
{
    lastTap = {};
}

void Touch::Pinch(Vector2 place, float scale)
{
    const Ref<Node> node = FindListener(ChainOf(Stage::NodeAt(place).Get()), &Node::onPinch);
    Event event(node);
    event.place = place;
    event.scale = scale;
    Tell(node, &Node::onPinch, event, Event::Phase::Begin);
    event.scale = 1;
    Tell(node, &Node::onPinch, event, Event::Phase::End);
}

void Touch::Wheel(Vector2 place, float notches)
{
    for (const Ref<Node>& each : ChainOf(Stage::NodeAt(place).Get())) {
        if (!each->onPinch.IsEmpty()) return Pinch(place, std::pow(1.1f, notches));
        const auto list = each.As<Container>();
        Scroll* scroll = list ? list->GetScroll() : nullptr;
        if (scroll && (scroll->CanMove(0) || scroll->CanMove(1))) return scroll->Wheel(notches);
    }
}

void Touch::Rest()
{
    for (size_t i = 0; i < fingers.size(); i++)
        Press(fingers[i], Clock::RealNow());
}

void Touch::Press(Finger& finger, double now)
{
    const bool begins = !finger.pressed;
    if (begins) {
        if (finger.strayed || finger.pinched || finger.refilled) return;
        const Ref<Node> node = FindListener(finger.chain, &Node::onLongPress);
        if (!node || now - finger.beganAt < node->longPressSeconds) return;
        finger.pressed = node;
    } else if (now - finger.pressedAt < PressRepeatSeconds) {
        return;
    }
    finger.pressedAt = now;
    Tell(finger.pressed, &Node::onLongPress, MakeEvent(finger), begins ? Event::Phase::Begin : Event::Phase::Move);
}

bool Touch::IsDown(const Node& node)
{
    for (const Finger& finger : fingers)
        if (finger.MayClick())
            for (const Ref<Node>& each : finger.chain)
                if (each.Address() == &node) return true;
    return false;
}

bool Touch::IsAny()
{
    return !fingers.empty();
}

Vector2 Touch::GetPlace()
{
    return lastPlace;
}

}
