#pragma once

#include "toolkit/stage/Controller.h"
#include "toolkit/stage/Node.h"

#include <string>
#include <vector>

namespace ui {

// What the pages of controllers do to a node.
struct Gears {
    // Shown only on these pages.
    struct Display {
        Ref<Controller> controller;
        std::vector<int> pages;
    };
    // An attribute that has another value on some page.
    struct Value {
        Ref<Controller> controller;
        int page;
        std::string attribute, value;
    };

    std::vector<Display> displays;
    std::vector<Value> values;
    // What the attributes are on all other pages.
    std::vector<std::pair<std::string, std::string>> designed;

    bool Shows() const;

    static Gears& Of(Node& node);
    static void Follow(Node& node, const Controller& changed);
    static void UpdateDisplay(Node& node);
};

}
