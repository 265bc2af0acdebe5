#pragma once

#include "toolkit/stage/Controller.h"
#include "toolkit/stage/Missing.h"
#include "toolkit/stage/Node.h"
#include "toolkit/stage/Scroll.h"
#include "toolkit/stage/Transition.h"

namespace ui {

struct Skin;

// How the children of a component or a group are placed.
struct Flow {
    // Free: each stands where it says itself. Stack: one over the other, each filling the whole unless it says
    // otherwise.
    enum class Kind : uint8_t { Free, Row, Column, Stack, Grid };
    enum class Align : uint8_t { Start, Centre, End, Between };
    // Wider than anything: for whatever scrolls.
    static constexpr float Unlimited = 1e6f;

    Kind kind = Kind::Free;
    // Along the row or column, and across.
    Align align = Align::Start;
    Placing::Anchor across = Placing::Anchor::Stretch;
    Vector2 gap{};
    // Left, top, right, bottom.
    float padding[4]{};
    int columns = 1;
    // A row that is read as one line, as a word that leads to a number: it begins at the right in languages that do.
    bool reads = false;

    bool Set(std::string_view attribute, const std::string& value);
};

// A node with children: the <component> of a design.
class Container : public Node {
public:
    Container();
    ~Container() override;

    int CountChildren() const { return static_cast<int>(Children().size()); }
    Ref<Node> GetChild(int index) const;
    // By name. Where there is none, a stand-in that does nothing, and Missing tells of it.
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

    // The same for controllers and transitions. A transition that isn't there ends as soon as it is played.
    Ref<Controller> GetController(std::string_view name) const;
    Ref<Controller> GetController(int index) const;
    bool HasController(std::string_view name) const;
    Ref<Controller> AddController(std::string name);
    Ref<Transition> GetTransition(std::string_view name) const;
    bool HasTransition(std::string_view name) const;

    const Flow& GetFlow() const { return flow; }
    void SetFlow(const Flow& value);
    // Neither a look of its own nor an opaque ground: only its children are seen.
    bool ShowsNothing() const override { return !skin && !opaque; }
    // None when it doesn't scroll.
    Scroll* GetScroll() const { return scroll.get(); }

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;
    Node* Hit(Vector2 point) override;

protected:
    Vector2 Measure(float width) override;
    void Arranged() override;
    bool TakesTouches() const override;
    void OnDestroy() override;
    // What is behind and before the children.
    virtual void DrawBack(engine::Canvas& canvas);

    const Skin* skin = nullptr;

    // A node that was made below this one's object: active at once, so that its script can work when it is bound.
    void Add(Node& made, int index);
    void Add(Node& made) { Add(made, CountChildren()); }

private:
    friend class Builder;
    friend class Group;
    friend class Layout;
    friend class List;
    friend class Node;
    friend class Stage;

    // Where its children's space begins: scrolling moves it.
    Vector2 GetInside() const;
    // Without those that were destroyed a moment ago.
    const std::vector<Node*>& Children() const;
    Node* Find(std::string_view name) const;
    void Adopt(Node& child, int index);
    void Drop(Node& child);

    mutable std::vector<Node*> children;
    mutable uint64_t looked = 0; // as engine::Life::ended then
    std::vector<std::unique_ptr<Controller>> controllers;
    std::vector<std::unique_ptr<Transition>> transitions;
    Flow flow;
    std::unique_ptr<Scroll> scroll;
    bool clips = false, opaque = false;
};

template <class T>
Ref<T> Container::GetChild(std::string_view name) const
{
    Node* found = Find(name);
    if (T* child = dynamic_cast<T*>(found)) return child;
    return Missing::GetNode<T>(*this, name);
}

template <class T>
Ref<T> Container::GetChildOf(int n) const
{
    for (Node* each : Children())
        if (T* child = dynamic_cast<T*>(each); child && n-- <= 0) return child;
    return {};
}

}
