/*
 * Describes panel classes so that code without their C++ type can add a panel, fill its node
 * fields and call its click methods by name. PANEL makes a static initialiser that registers the
 * class and then adds its parts to the returned entry. AddNode and AddClick wrap member pointers
 * in lambdas that remember the real types. The macros at the end unfold the lists of names, as the
 * preprocessor has no loops.
 */
#pragma once

#include "toolkit/stage/Container.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

namespace ui {

// A panel class as designs, scripts and the content compiler see it: by name, with the nodes that it uses and the
// clicks that it answers. A class says so once, in its source:
//     PANEL(PanelFriends, nodes(GItemList, GCountText), clicks(OnAddClick), controllers(IsEmpty), transitions(Show));
class PanelClass {
public:
    // The functions hide the class of the panel and the kind of node, so fields of different types
    // fit in one vector.
    struct NodeField {
        std::string name;
        // Whether it is of the kind that the class wants.
        std::function<bool(Ref<Node> node)> fits;
        // False when it is not.
        std::function<bool(engine::Component& panel, Ref<Node> node)> set;
        std::function<Ref<Node>(const engine::Component& panel)> get;
    };
    struct Click {
        std::string name;
        std::function<void(engine::Component& panel, Event& event)> call;
    };

    std::string name;
    std::type_index type;
    // Gives the panel that is there already, if there is one.
    std::function<Ref<engine::Component>(engine::Object&)> add;
    std::vector<NodeField> nodes;
    std::vector<Click> clicks;
    // What it looks up by name.
    std::vector<std::string> controllers, transitions;

    const NodeField* FindNode(std::string_view node) const;
    const Click* FindClick(std::string_view click) const;

    static const PanelClass* Find(std::string_view name);
    static const PanelClass* Of(std::type_index type);
    template <class T>
    static const PanelClass* Of()
    {
        return Of(typeid(T));
    }
    static const std::vector<std::unique_ptr<PanelClass>>& All();

    // For PANEL.
    template <class T>
    static PanelClass& Register(const char* name)
    {
        // Only name, type and add are given here; the lists start empty and are filled through the
        // reference that comes back.
        return Register(
            {name, typeid(T), [](engine::Object& object) -> Ref<engine::Component> { return object.Add<T>(); }});
    }
    // The panel handed to set or get has to be a T, as static_cast doesn't check it. A node of
    // another kind leaves the field as it was, and set gives false.
    template <class T, class N>
    void AddNode(const char* node, Ref<N> T::*field)
    {
        nodes.push_back(
            {node, [](Ref<Node> given) { return bool(given.As<N>()); },
             [field](engine::Component& panel, Ref<Node> given) {
                 Ref<N> fitting = given.As<N>();
                 if (fitting) static_cast<T&>(panel).*field = fitting;
                 return bool(fitting);
             },
             [field](const engine::Component& panel) -> Ref<Node> { return static_cast<const T&>(panel).*field; }});
    }
    template <class T>
    void AddClick(const char* click, void (T::*method)(Event&))
    {
        // Here too the panel must be a T.
        clicks.push_back(
            {click, [method](engine::Component& panel, Event& event) { (static_cast<T&>(panel).*method)(event); }});
    }

private:
    static PanelClass& Register(PanelClass added);
};

}

// Class has to be a plain name without a namespace, because it becomes part of the variable's
// name. Panel_ lets the macros for the parts reach the members without being told the class. The
// members must be accessible from outside the class.
#define PANEL(Class, ...)                                                                                              \
    [[maybe_unused]] static const bool Class##IsRegistered = [] {                                                      \
        using Panel_ = Class;                                                                                          \
        auto& panel = ui::PanelClass::Register<Panel_>(#Class);                                                        \
        (void)panel;                                                                                                   \
        __VA_OPT__(PANEL_PARTS(__VA_ARGS__))                                                                           \
        return true;                                                                                                   \
    }()

// Pasting turns nodes(A, B) into PANEL_nodes(A, B). A macro doesn't expand within itself, so each
// further part needs a macro of its own: up to four parts, in any order.
#define PANEL_PARTS(part, ...) PANEL_##part __VA_OPT__(PANEL_PARTS2(__VA_ARGS__))
#define PANEL_PARTS2(part, ...) PANEL_##part __VA_OPT__(PANEL_PARTS3(__VA_ARGS__))
#define PANEL_PARTS3(part, ...) PANEL_##part __VA_OPT__(PANEL_PARTS4(__VA_ARGS__))
#define PANEL_PARTS4(part) PANEL_##part

#define PANEL_nodes(...) PANEL_EACH(PANEL_NODE, __VA_ARGS__)
#define PANEL_clicks(...) PANEL_EACH(PANEL_CLICK, __VA_ARGS__)
#define PANEL_controllers(...) PANEL_EACH(PANEL_CONTROLLER, __VA_ARGS__)
#define PANEL_transitions(...) PANEL_EACH(PANEL_TRANSITION, __VA_ARGS__)
// Nodes and clicks take the address of the member, so a misspelt name doesn't compile. Controllers
// and transitions are kept as text only.
#define PANEL_NODE(name) panel.AddNode(#name, &Panel_::name);
#define PANEL_CLICK(name) panel.AddClick(#name, &Panel_::name);
#define PANEL_CONTROLLER(name) panel.controllers.push_back(#name);
#define PANEL_TRANSITION(name) panel.transitions.push_back(#name);

// The macro for each of up to 255 names.
#define PANEL_EACH(macro, ...) __VA_OPT__(PANEL_SCAN(PANEL_NEXT(macro, __VA_ARGS__)))
// PANEL_AGAIN has no bracket after it until PANEL_NOTHING has become one, so it waits for the next
// scan and gets round the ban on recursion. With the names a and b, the first scan gives macro(a)
// and a waiting rest, and a later one gives macro(b).
#define PANEL_NEXT(macro, name, ...) macro(name) __VA_OPT__(PANEL_AGAIN PANEL_NOTHING(macro, __VA_ARGS__))
#define PANEL_AGAIN() PANEL_NEXT
#define PANEL_NOTHING ()
// Four levels of four nested calls each make 4 * 4 * 4 * 4 = 256 scans at the bottom, which sets
// how long a list can be.
#define PANEL_SCAN(...) PANEL_SCAN3(PANEL_SCAN3(PANEL_SCAN3(PANEL_SCAN3(__VA_ARGS__))))
#define PANEL_SCAN3(...) PANEL_SCAN2(PANEL_SCAN2(PANEL_SCAN2(PANEL_SCAN2(__VA_ARGS__))))
#define PANEL_SCAN2(...) PANEL_SCAN1(PANEL_SCAN1(PANEL_SCAN1(PANEL_SCAN1(__VA_ARGS__))))
#define PANEL_SCAN1(...) PANEL_SCAN0(PANEL_SCAN0(PANEL_SCAN0(PANEL_SCAN0(__VA_ARGS__))))
#define PANEL_SCAN0(...) __VA_ARGS__
