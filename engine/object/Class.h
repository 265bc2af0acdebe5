#pragma once

#include "engine/object/Field.h"

#include <concepts>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

class Component;

// What the engine knows of a component class: how to make one, and what to call each frame. A class that files or
// scripts name is registered beside its code, with the fields that scene and model files fill and that copies keep.
// Their defaults are those of the class:
//
//     COMPONENT(Turret, speed, barrel)
class ComponentClass {
public:
    template <class T>
    static ComponentClass& Of();
    // None when no class is registered under the name.
    static const ComponentClass* Find(std::string_view name);

    std::string_view Name() const { return name; }
    Component* Make() const { return make(); }
    const Field* FindField(std::string_view name) const;

    // For COMPONENT, and for what registers classes in its own way.
    int Register(std::string_view name, std::vector<Field> fields);

private:
    friend class Object;
    friend class Lifecycle;

    std::string_view name;
    Component* (*make)() = nullptr;
    bool updates = false;
    bool lateUpdates = false;
    std::vector<Field> fields;
};

// A class that has no Update of its own. One that can't be reached from here belongs to the class.
template <class T>
concept WithoutUpdate = std::same_as<decltype(&T::Update), void (Component::*)()>;
template <class T>
concept WithoutLateUpdate = std::same_as<decltype(&T::LateUpdate), void (Component::*)()>;

template <class T>
ComponentClass& ComponentClass::Of()
{
    static ComponentClass known = [] {
        ComponentClass made;
        made.make = []() -> Component* { return new T; };
        made.updates = !WithoutUpdate<T>;
        made.lateUpdates = !WithoutLateUpdate<T>;
        return made;
    }();
    return known;
}

}

#define ENGINE_EXPAND(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) __VA_ARGS__
#define ENGINE_FIELDS(CLASS, FIELD, ...)                                                                               \
    ::engine::Field::Of<&CLASS::FIELD>(#FIELD), __VA_OPT__(ENGINE_FIELDS_AGAIN ENGINE_PARENS(CLASS, __VA_ARGS__))
#define ENGINE_FIELDS_AGAIN() ENGINE_FIELDS
#define ENGINE_PARENS ()

#define COMPONENT(CLASS, ...)                                                                                          \
    static const int registered##CLASS = ::engine::ComponentClass::Of<CLASS>().Register(                               \
        #CLASS, {__VA_OPT__(ENGINE_EXPAND(ENGINE_FIELDS(CLASS, __VA_ARGS__)))})
