#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace engine {

class Component;
class Object;

// Leads from what was copied to its copy.
class Copies {
public:
    void Add(const Tracked& from, Object& object) { objects[from.GetLife().place] = &object; }
    void Add(const Tracked& from, Component& component) { components[from.GetLife().place] = &component; }
    Object* FindObject(const Life& from) const;
    Component* FindComponent(const Life& from) const;

private:
    // By the place of a life: no two living things have the same.
    std::unordered_map<uint32_t, Object*> objects;
    std::unordered_map<uint32_t, Component*> components;
};

// Texts of files turned into values: false when the text is none. References are paths below the top object.
bool ReadValue(std::string_view text, Object& top, bool& value);
bool ReadValue(std::string_view text, Object& top, int32_t& value);
bool ReadValue(std::string_view text, Object& top, int64_t& value);
bool ReadValue(std::string_view text, Object& top, float& value);
bool ReadValue(std::string_view text, Object& top, double& value);
bool ReadValue(std::string_view text, Object& top, std::string& value);
bool ReadValue(std::string_view text, Object& top, Vector2& value);
bool ReadValue(std::string_view text, Object& top, Vector3& value);
bool ReadValue(std::string_view text, Object& top, Colour& value);
bool ReadValue(std::string_view text, Object& top, Ref<Object>& value);
// The next part of a list, which is divided by commas.
std::string_view TakePart(std::string_view& text);

template <class Enum>
requires std::is_enum_v<Enum>
bool ReadValue(std::string_view text, Object& top, Enum& value)
{
    int32_t number = 0;
    if (!ReadValue(text, top, number)) return false;
    value = Enum(number);
    return true;
}

// Stands in Object.h.
template <class T>
bool ReadValue(std::string_view text, Object& top, Ref<T>& value);

template <class T>
bool ReadValue(std::string_view text, Object& top, std::vector<T>& values)
{
    values.clear();
    while (!text.empty()) {
        T value{};
        if (!ReadValue(TakePart(text), top, value)) return false;
        values.push_back(value);
    }
    return true;
}

// Turns what points into the original towards the copy.
template <class T>
void TurnToCopy(T&, const Copies&)
{
}
template <class T>
void TurnToCopy(Ref<T>& value, const Copies& copies)
{
    if constexpr (std::is_same_v<T, Object>) {
        if (Object* copy = copies.FindObject(value.GetLife())) value = copy;
    } else {
        if (auto* copy = copies.FindComponent(value.GetLife())) value = Ref<T>(dynamic_cast<T*>(copy), copy->GetLife());
    }
}
template <class T>
void TurnToCopy(std::vector<T>& values, const Copies& copies)
{
    if constexpr (!std::is_same_v<T, bool>)
        for (T& value : values)
            TurnToCopy(value, copies);
}

// A field of a component class that files fill and copies keep.
struct Field {
    std::string_view name;
    bool (*read)(Component& component, std::string_view text, Object& top);
    void (*copy)(const Component& from, Component& to, const Copies& copies);

    template <auto Member>
    static Field Of(std::string_view name)
    {
        return {name, Read<Member>, Copy<Member>};
    }

private:
    template <class Class, class Value>
    static std::type_identity<Class> ClassOf(Value Class::*);

    template <auto Member>
    static bool Read(Component& component, std::string_view text, Object& top)
    {
        using Class = typename decltype(ClassOf(Member))::type;
        return ReadValue(text, top, static_cast<Class&>(component).*Member);
    }
    template <auto Member>
    static void Copy(const Component& from, Component& to, const Copies& copies)
    {
        using Class = typename decltype(ClassOf(Member))::type;
        auto& value = static_cast<Class&>(to).*Member;
        value = static_cast<const Class&>(from).*Member;
        TurnToCopy(value, copies);
    }
};

}
