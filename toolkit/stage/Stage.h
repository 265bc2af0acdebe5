#pragma once

#include "toolkit/stage/Container.h"

#include <span>

namespace engine {
struct InputEvent;
}

namespace ui {

class Host;

// What all hosts stand on: as large as the screen, in the units in which panels are designed. The engine's loop calls
// it as soon as there is a host.
class Stage {
public:
    // 1920 by 1080 unless told otherwise; the stage is never smaller.
    static void SetReference(Vector2 size);
    static Vector2 GetSize();
    // Pixels for one unit.
    static float GetScale();

    // Over all hosts: tooltips, drop-down lists and whatever has no window of its own.
    static Ref<Container> GetRoot();

    // What the window has taken in. False when it is nothing for panels. What a handler destroys has its last steps
    // right after it, perhaps before the event has reached all others; its memory stays until the frame ends.
    static bool Take(const engine::InputEvent& event);
    // The foremost node there that takes touches.
    static Ref<Node> NodeAt(Vector2 place);
    static Vector2 GetTouchPlace();

    // It gets what the player types.
    static Ref<Node> GetFocus() { return focus; }
    static void SetFocus(Ref<Node> node);
    // The only input of a window, or the last in use, gets what is typed without a tap, where there are keys. The back
    // key is the window's.
    static void OfferInput(Node& window);
    static bool IsOffered() { return isOffered; }
    // The next input of the same window, or the one before; after the last comes the first.
    static void FocusNext(bool back = false);

    // Tells whether there was a tooltip.
    static bool HideTooltip();
    // Widgets fill it in.
    static inline Ref<Container> (*MakeTooltip)(const std::string& text) = nullptr;

private:
    friend class Host;
    friend class Node;
    friend class Container;
    friend class Touch;

    static void Listen();
    static void Add(Host& host);
    static void Remove(Host& host);
    static void Sort();
    // The host has another root.
    static void Mount(Host& host);
    static void Fit(Host& host);
    static void Draw();
    static void Draw(const Host& host);

    // New nodes become active once the call that made them has returned.
    static void SettleLater(Ref<Node> node);
    static void SettleNew();
    // All below the node that the player could type into, in their order.
    static void FindInputs(Node& node, std::vector<Node*>& inputs);
    static void ShowTooltip(const std::vector<Ref<Node>>& chain);

    // Between the stage and the space around a root component: another one for panels in the world.
    static Vector2 FromRoot(const Node& root, Vector2 point);
    static Vector2 ToRoot(const Node& root, Vector2 place);

    static std::vector<Host*> hosts;
    static std::vector<Ref<Node>> fresh;
    static Ref<Node> focus;
    static bool isOffered; // nobody has tapped it
    static Ref<Container> root, tooltip;
    static Vector2 reference, size;
};

}
