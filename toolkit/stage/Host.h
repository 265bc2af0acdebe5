#pragma once

#include "toolkit/stage/Container.h"

namespace ui {

// What may lie over what on the screen, from the back to the front.
enum class Depth : uint8_t {
    Screen, // what is always there
    Window,
    Notice,   // floats by
    Tutorial, // has to be read or tapped before anything else
    Loading,  // covers what waits, and tells when it can't go on
    Menu,     // drop-down lists and tooltips
};

// Puts a component on an object, over the screen or in the world. A window's script sits on the object of its host, so
// it runs on while the root component is hidden.
class Host : public engine::Component {
public:
    enum class Space : uint8_t { Screen, World };

    // In place of what it shows now. Over the screen it fills the stage.
    void Show(Ref<Container> container, Space space = Space::Screen);
    Ref<Container> GetRoot() const { return root; }
    Space GetSpace() const { return space; }
    // Without a size of its own it takes the whole stage.
    bool Fills() const { return fills; }
    // Within one depth, and in the world, higher ones are in front.
    Depth GetDepth() const { return depth; }
    void SetDepth(Depth value);
    int GetOrder() const { return order; }
    void SetOrder(int value);
    // Units of the world for one of the design.
    float worldScale = 0.01f;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Stage;

    Ref<Container> root;
    Space space = Space::Screen;
    Depth depth = Depth::Screen;
    int order = 0;
    bool fills = false;
};

}
