/*
 * Holds the hosts in drawing order, fits their roots to the screen, draws them each frame and
 * hands input to touches or to the node with the focus. The order of hosts serves twice: Draw goes
 * through it from back to front, NodeAt from front to back, so what is seen on top is also touched
 * first. New nodes wait in a queue until the loop starts its next round. Places are in stage
 * units, and only the edges to the window and the camera convert them to pixels.
 */
#include "toolkit/stage/Stage.h"

#include "engine/Loop.h"
#include "engine/Scene.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Window.h"
#include "engine/model/World.h"
#include "engine/space/Camera.h"
#include "toolkit/stage/Host.h"
#include "toolkit/stage/Layout.h"
#include "toolkit/stage/Touch.h"

#include <algorithm>
#include <tuple>

namespace ui {

using engine::InputEvent;
using engine::Loop;
using engine::Matrix;
using engine::Screen;
using engine::Vector3;
using engine::Vector4;

std::vector<Host*> Stage::hosts;
std::vector<Ref<Node>> Stage::fresh;
Ref<Node> Stage::focus;
bool Stage::isOffered = false;
Ref<Container> Stage::root, Stage::tooltip;
Vector2 Stage::reference{1920, 1080};
// The size that the hosts were last fitted to; Draw compares it with the current one.
Vector2 Stage::size{};

namespace {

// What the tooltip is about.
Ref<Node> explained;

// What has the focus, or had it last.
Ref<Node> lastFocus;

Host& HostOf(const Node& root)
{
    // Only for a root that IsInWorld has accepted: neither the parent nor its host is checked
    // here.
    return *root.Owner().Parent()->Get<Host>();
}

bool IsInWorld(const Node& root)
{
    const Ref<engine::Object> above = root.Owner().Parent();
    const Ref<Host> host = above ? above->Get<Host>() : nullptr;
    return host && host->GetRoot().Address() == &root && host->GetSpace() == Host::Space::World;
}

// From a panel's units, y down, to the world around its object.
Matrix ToWorld(const Host& host)
{
    const float unit = host.worldScale;
    Matrix matrix = host.Owner().World();
    const Vector2 middle = host.GetRoot()->GetSize() * 0.5f;
    // The corner has to be set before the axes are scaled, or the unit would count twice. A panel
    // of 400 by 200 with a unit of 0.01 has its corner at (-2, 1) from the object, so its middle
    // lies on the object.
    matrix[3] = matrix * Vector4(-middle.x * unit, middle.y * unit, 0, 1);
    matrix[0] *= unit;
    matrix[1] *= -unit;
    return matrix;
}

// Not when all corners lie beyond the same side of the view, or behind the eye.
bool IsInView(const Matrix& toClip, Vector2 size)
{
    int left = 0, right = 0, below = 0, above = 0, behind = 0;
    // Compares with w instead of dividing by it, so corners behind the eye do no harm. A panel
    // larger than the view, with its corners out on different sides, still counts as seen.
    for (Vector2 corner : {Vector2(0), Vector2(size.x, 0), Vector2(0, size.y), size}) {
        const Vector4 point = toClip * Vector4(corner, 0, 1);
        left += point.x < -point.w;
        right += point.x > point.w;
        below += point.y < -point.w;
        above += point.y > point.w;
        behind += point.w <= 0;
    }
    return std::max({left, right, below, above, behind}) < 4;
}

// What covers the whole stage and shows nothing is there for the world behind it.
bool IsTouchLayer(const Node& node)
{
    const Rect covers = node.OnStage();
    const Vector2 stage = Stage::GetSize();
    return covers.width >= stage.x - 1 && covers.height >= stage.y - 1 && node.ShowsNothing();
}

}

void Stage::SetReference(Vector2 value)
{
    reference = value;
    // No screen has this size, so the next Draw fits all hosts again.
    size = {};
}

float Stage::GetScale()
{
    const Vector2 screen = Screen::Size();
    // The smaller ratio keeps the whole reference visible: a screen of 2560 by 1080 gives 1 and a
    // stage 2560 wide. A screen without size gives 1, so that nobody divides by zero.
    const float scale = std::min(screen.x / reference.x, screen.y / reference.y);
    return scale > 0 ? scale : 1;
}

Vector2 Stage::GetSize()
{
    return Screen::Size() / GetScale();
}

Ref<Container> Stage::GetRoot()
{
    if (root) return root;
    const Ref<engine::Object> object = engine::Object::Make("Stage");
    engine::Scene::Keep(*object);
    const Ref<Host> host = object->Add<Host>();
    host->SetDepth(Depth::Menu);
    root = Node::Make<Container>("Root");
    host->Show(root);
    return root;
}

void Stage::Listen()
{
    // As long as the program runs.
    struct Listener : engine::Tracked {
        Listener()
        {
            Loop::Starting().Add(this, SettleNew);
            Loop::Messages().Add(this, Touch::Rest);
            Loop::Drawing().Add(this, [] { Draw(); });
        }
    };
    // Being static, it connects to the loop once, however often Listen is called.
    static const Listener listener;
}

void Stage::Add(Host& host)
{
    Listen();
    hosts.push_back(&host);
    Sort();
    // The screen may have changed while it was hidden.
    Fit(host);
}

void Stage::Remove(Host& host)
{
    // The list holds bare pointers, so a host has to leave it before it dies.
    std::erase(hosts, &host);
    if (hosts.empty()) Touch::Forget();
}

void Stage::Sort()
{
    std::ranges::stable_sort(hosts, {}, [](const Host* host) {
        // False sorts before true, so panels in the world are drawn before those on the screen.
        // Equal hosts keep the order in which they were added.
        return std::tuple(host->space == Host::Space::Screen, host->depth, host->order);
    });
}

void Stage::Mount(Host& host)
{
    host.root->hosted = true;
    SettleLater(host.root);
    Sort();
    Fit(host);
}

void Stage::Fit(Host& host)
{
    if (!host.root || host.space == Host::Space::World) return;
    Node& top = *host.root;
    // A window of its own size stands in the middle.
    if (host.fills || top.placing.size.x < 0 || top.placing.size.y < 0) {
        // Remembers the choice, so that later fits fill the stage again without asking for the
        // window's own size.
        host.fills = true;
        top.SetSize(GetSize());
        top.place = {};
    } else {
        top.place = (GetSize() - top.placing.size) * 0.5f;
    }
}

void Stage::SettleLater(Ref<Node> node)
{
    Listen();
    fresh.push_back(node);
}

void Stage::SettleNew()
{
    // What becomes active may bring more.
    for (size_t i = 0; i < fresh.size(); i++) {
        // A copy, because UpdateActive may add to the queue and move its storage. A node queued
        // twice is skipped the second time by its settled flag.
        const Ref<Node> node = fresh[i];
        if (!node || node->settled) continue;
        node->settled = true;
        node->UpdateActive();
    }
    fresh.clear();
}

// Something has opened over it.
static bool IsCovered(const Ref<Node>& node)
{
    // The node counts as open to touch if it, or something inside it, is hit at its centre. If
    // nothing is hit there, it counts as covered.
    Ref<Node> front = Stage::NodeAt(node->OnStage().Centre());
    while (front && front != node)
        front = front->GetParent();
    return !front;
}

void Stage::Draw()
{
    // Windows may have become larger or smaller themselves.
    const bool isNew = size != GetSize();
    size = GetSize();
    for (Host* host : hosts)
        if (isNew || !host->fills) Fit(*host);
    if (tooltip && (!explained || !explained->IsShown() || IsCovered(explained))) tooltip->Destroy();
    if (!engine::Window::Current()) return;
    for (size_t i = 0; i < hosts.size(); i++)
        if (hosts[i]->root && hosts[i]->root->IsVisible()) Draw(*hosts[i]);
}

void Stage::Draw(const Host& host)
{
    static engine::Canvas& canvas = *new engine::Canvas;
    // Comes first, because ToWorld and the test of the view below use the root's size.
    Layout::Settle(*host.root);
    // Signs in the world are to be read, too, however coarse that is drawn.
    engine::World::End();
    if (host.space == Host::Space::World) {
        const Ref<engine::Camera> camera = engine::Camera::Main();
        if (!camera) return;
        const Matrix toClip = camera->Projection() * camera->View() * ToWorld(host);
        if (!IsInView(toClip, host.root->GetSize())) return;
        canvas.Begin(toClip);
    } else {
        canvas.Begin(GetSize());
    }
    host.root->DrawInParent(canvas);
    canvas.End();
}

Vector2 Stage::FromRoot(const Node& top, Vector2 point)
{
    if (!IsInWorld(top)) return point;
    const Ref<engine::Camera> camera = engine::Camera::Main();
    if (!camera) return point;
    const Vector3 seen = camera->ToScreen(Vector3(ToWorld(HostOf(top)) * Vector4(point, 0, 1)));
    return Screen::ToUi(Vector2(seen)) / GetScale();
}

Vector2 Stage::ToRoot(const Node& top, Vector2 place)
{
    if (!IsInWorld(top)) return place;
    const Ref<engine::Camera> camera = engine::Camera::Main();
    if (!camera) return {-1, -1};
    const engine::Ray ray = camera->RayThrough(Screen::ToScreen(place * GetScale()));
    const Matrix toPanel = glm::inverse(ToWorld(HostOf(top)));
    const Vector3 from = Vector3(toPanel * Vector4(ray.origin, 1)), way = Vector3(toPanel * Vector4(ray.direction, 0));
    // The panel is the plane where z is 0. From z 5 with a slope of -0.5 the ray meets it at
    // distance 10. A parallel ray, or a panel behind the eye, gives (-1, -1), which lies outside
    // the panel.
    const float distance = way.z != 0 ? -from.z / way.z : -1;
    return distance > 0 ? Vector2(from + way * distance) : Vector2(-1, -1);
}

Ref<Node> Stage::NodeAt(Vector2 place)
{
    Ref<Node> layer;
    for (size_t i = hosts.size(); i-- > 0;) {
        const Ref<Container> top = hosts[i]->root;
        if (!top || !top->CanBeTouched()) continue;
        Layout::Settle(*top);
        const Ref<Node> hit = top->Hit(top->FromParent(ToRoot(*top, place)));
        if (!hit) continue;
        // A panel in the world is nearer than the layer that moves the world; panels over the screen below that are
        // not. What has opened over the screen is no such layer.
        if (hosts[i]->space == Host::Space::World) return hit;
        if (!layer && !(hosts[i]->depth == Depth::Screen && IsTouchLayer(*hit))) return hit;
        if (!layer) layer = hit;
    }
    // No panel in the world lay behind the layer, so the layer itself gets the touch. Null if
    // nothing was hit at all.
    return layer;
}

Vector2 Stage::GetTouchPlace()
{
    return Touch::GetPlace();
}

bool Stage::Take(const InputEvent& event)
{
    const Vector2 place = event.place / GetScale();
    switch (event.kind) {
    case InputEvent::Kind::TouchBegin:
        HideTooltip();
        // A tap beside the focused input ends typing before the touch begins, so handlers of the
        // touch already see no focus.
        if (focus && NodeAt(place) != focus) SetFocus({});
        return Touch::Begin(event.finger, place, event.time), true;
    case InputEvent::Kind::TouchMove:
        return Touch::Move(event.finger, place, event.time), true;
    case InputEvent::Kind::TouchEnd:
        return Touch::End(event.finger, place, event.time), true;
    case InputEvent::Kind::TouchCancel:
        return Touch::Cancel(event.finger), true;
    case InputEvent::Kind::Pinch:
        return Touch::Pinch(place, event.amount), true;
    case InputEvent::Kind::Wheel:
        return Touch::Wheel(place, event.amount), true;
    case InputEvent::Kind::KeyDown:
        if (focus && event.key == engine::Key::Tab) return FocusNext(event.shift), true;
        // An input that was only offered does not keep the back key; once tapped, it gets that key
        // like others.
        if (focus && event.key == engine::Key::Back && isOffered) return false;
        // What no finger reaches is not sent: the sign that waits for an answer, or a box, lies over it.
        if (focus && event.key == engine::Key::Enter && IsCovered(focus)) return true;
        [[fallthrough]];
    case InputEvent::Kind::Text:
    case InputEvent::Kind::Composing:
        return focus ? (focus->Typed(event), true) : false;
    default:
        return false;
    }
}

void Stage::SetFocus(Ref<Node> node)
{
    // Cleared even if the node has the focus already: that is how a tap turns an offered input
    // into a chosen one.
    isOffered = false;
    if (focus == node) return;
    const Ref<Node> before = std::exchange(focus, node);
    if (node) lastFocus = node;
    engine::Window* window = engine::Window::Current();
    if (window) window->StopTyping();
    if (before) before->Focused(false);
    // The handler of the node that lost the focus may have moved it on; that inner call has then
    // done the rest.
    if (!node || focus != node) return;
    const Rect place = node->OnStage();
    const float scale = GetScale();
    if (window) window->StartTyping({place.x * scale, place.y * scale, place.width * scale, place.height * scale});
    node->Focused(true);
}

void Stage::FindInputs(Node& node, std::vector<Node*>& inputs)
{
    // Leaves out everything below such a node as well, so inputs in a disabled part cannot be
    // reached by Tab.
    if (!node.CanBeTouched()) return;
    if (node.TakesTyping()) inputs.push_back(&node);
    if (const auto container = dynamic_cast<Container*>(&node))
        for (Node* child : container->Children())
            FindInputs(*child, inputs);
}

void Stage::OfferInput(Node& window)
{
    const engine::Window* screen = engine::Window::Current();
    if (screen && !screen->HasKeys()) return;
    std::vector<Node*> inputs;
    FindInputs(window, inputs);
    // Of three inputs, the one used last is offered; if none of them was, nothing is, as the
    // choice would be unclear.
    if (std::ranges::count(inputs, lastFocus.Get()) > 0) inputs = {lastFocus.Get()};
    if (inputs.size() != 1) return;
    SetFocus(inputs[0]);
    // Has to follow SetFocus, which clears it.
    isOffered = true;
}

void Stage::FocusNext(bool back)
{
    Node* window = focus.Get();
    while (window && window->parent)
        window = window->parent;
    std::vector<Node*> inputs;
    if (window) FindInputs(*window, inputs);
    const size_t count = inputs.size(),
                 now = static_cast<size_t>(std::ranges::find(inputs, focus.Get()) - inputs.begin());
    // Stepping back adds count - 1, since the index is unsigned: from 0 of 3 it gives 2. A focus
    // that is not among the inputs stays where it is.
    if (now < count) SetFocus(inputs[(now + (back ? count - 1 : 1)) % count]);
}

bool Stage::HideTooltip()
{
    if (!tooltip) return false;
    tooltip->Destroy();
    return true;
}

void Stage::ShowTooltip(const std::vector<Ref<Node>>& chain)
{
    // The chain runs from the tapped node upwards, so the nearest text wins. MakeTooltip must be
    // set before any node has one.
    const auto told =
        std::ranges::find_if(chain, [](const Ref<Node>& each) { return each && !each->GetTooltip().empty(); });
    if (told == chain.end()) return;
    explained = *told;
    tooltip = MakeTooltip(explained->GetTooltip());
    // Otherwise NodeAt could find the tooltip over its own node, and Draw would take that node for
    // covered.
    tooltip->SetTouchable(false);
    GetRoot()->AddChild(tooltip);

    // Above the node, or below it when there is no room, and never over the edge.
    const Rect about = explained->OnStage();
    const Vector2 own = tooltip->GetSize(), room = GetSize() - own - Vector2(16);
    const float above = about.y - own.y - 12;
    // A node at y 100 with a tooltip 60 high puts it at 28; at y 80 only 8 would be left, so it
    // goes below. The outer max keeps the bounds in order when the tooltip is larger than the
    // stage.
    tooltip->SetPlace(glm::clamp(Vector2(about.Centre().x - own.x / 2, above >= 16 ? above : about.Bottom() + 12),
                                 Vector2(16), glm::max(room, Vector2(16))));
}

}
