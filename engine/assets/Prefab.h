#pragma once

#include "engine/assets/Asset.h"
#include "engine/object/Object.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A tree of objects told in a few lines of text (.prefab). What stands further right belongs to the object above it. A
// line is an object, with its place where that isn't zero, or a component by its class's name, with its fields:
//
//     object Lorry
//         Box size="2 1 4" colour=#556b2f
//         object Wheel position="1 0 1.5" rotation="0 90 0" scale="1 1 1" active=false
//             Cylinder radius=0.4
//         Turn target=Wheel speed=30
//
// What stands further right than a component is the text of its field "lines". A field that names an object or a
// component gives the path of its object below the top one.
class Prefab : public Asset {
public:
    // Throws, with the number of the line, when the text is no such tree.
    explicit Prefab(std::string_view text);

    // A new tree of objects. All fields are set before any component is created.
    Ref<Object> Make(Ref<Object> parent = {}) const;

private:
    struct Value {
        std::string name;
        std::string text;
    };
    struct Line {
        size_t depth = 0;
        size_t number = 0;
        bool isObject = false;
        std::string name;
        std::vector<Value> values;
    };

    void AddLine(std::string_view text, size_t depth, size_t number);
    static void SetFields(Component& component, const Line& line, Object& top);

    std::vector<Line> lines;
};

}
