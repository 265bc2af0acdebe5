#pragma once

#include "toolkit/Controller.h"
#include "toolkit/Node.h"
#include "toolkit/Scroll.h"
#include "toolkit/Transition.h"

namespace ui {

// How the children of a component or a group are placed.
struct Flow {
    // Free: each where it says itself. Stack: each fills the whole, one over the other.
    enum class Kind : uint8_t { Free, Row, Column, Stack, Grid };
    enum class Align : uint8_t { Start, Centre, End, Between };

    Kind kind = Kind::Free;
    // Along the row or column, and across.
    Align align = Align::Start;
    Placing::Anchor across = Placing::Anchor::Stretch;
    Vector2 gap{};
    // Left, top, right, bottom.
    float padding[4]{};
    int columns = 1;

    bool Set(std::string_view attribute, const std::string& value);
};

// A node with children.
class Component : public Node {
public:
    ~Component() override;

    int CountChildren() const { return static_cast<int>(children.size()); }
    Ref<Node> GetChild(int index) const;
    // By name. The second form tells a look-up that may find nothing from one that must not.
    template <class T = Node>
    Ref<T> GetChild(std::string_view name) const;
    bool HasChild(std::string_view name) const { return Find(name) != nullptr; }
    Ref<Node> GetChildById(std::string_view id) const;
    // The n-th of a kind, from 0.
    template <class T>
    Ref<T> GetChildOf(int n = 0) const;
    std::vector<Ref<Node>> GetChildrenBeginning(std::string_view name) const;

    void AddChild(Ref<Node> child) { AddChild(child, CountChildren()); }
    void AddChild(Ref<Node> child, int index);
    void RemoveChild(Ref<Node> child);
    void RemoveChildren();

    Ref<Controller> GetController(std::string_view name) const;
    Ref<Controller> GetController(int index) const;
    bool HasController(std::string_view name) const;
    Ref<Controller> AddController(std::string name);
    Ref<Transition> GetTransition(std::string_view name) const;
    bool HasTransition(std::string_view name) const;

    const Flow& GetFlow() const { return flow; }
    void SetFlow(const Flow& value);
    // None when it doesn't scroll.
    Scroll* GetScroll() const { return scroll.get(); }

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;
    Node* Hit(Vector2 point) override;

protected:
    Vector2 Measure(float width) const override;
    void Arranged() override;
    void OnDestroy() override;

private:
    friend class Layout;
    friend class Node;
    friend class Package;
    friend class Scroll;

    Node* Find(std::string_view name) const;
    Ref<Node> Missing(std::string_view kind, std::string_view name) const;

    std::vector<Node*> children;
    std::vector<Controller*> controllers;
    std::vector<Transition*> transitions;
    Flow flow;
    std::unique_ptr<Scroll> scroll;
    // The name of its look in the theme, or empty.
    std::string skin;
    bool clips = false;
};

}
