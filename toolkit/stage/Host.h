#pragma once

#include "toolkit/stage/Component.h"

namespace ui {

// Puts a component on an object, over the screen or in the world. A window's script sits on the object of its host, so
// it runs on while the root component is hidden.
class Host : public engine::Component {
public:
    enum class Space : uint8_t { Screen, World };

    // In place of what it shows now. Over the screen it fills the stage.
    void Show(Ref<ui::Component> component, Space space = Space::Screen);
    Ref<ui::Component> GetRoot() const { return root; }
    Space GetSpace() const { return space; }
    // Without a size of its own it takes the whole stage.
    bool Fills() const { return fills; }
    // Higher ones are in front.
    int GetOrder() const { return order; }
    void SetOrder(int value);
    // Units of the world for one of the design.
    float worldScale = 0.01f;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Stage;

    Ref<ui::Component> root;
    Space space = Space::Screen;
    int order = 0;
    bool fills = false;
};

}
