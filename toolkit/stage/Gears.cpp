/*
 * Applies the pages of controllers to one node. Controller::Select calls Follow for its bound
 * nodes, which first shows or hides the node and then sets the attributes that depend on the
 * changed controller.
 */
#include "toolkit/stage/Gears.h"

#include <algorithm>

namespace ui {

bool Gears::Shows() const
{
    // The displays must all agree; one whose controller is gone doesn't hide the node.
    return std::ranges::all_of(displays, [](const Display& each) {
        return !each.controller || std::ranges::count(each.pages, each.controller->GetSelectedIndex()) > 0;
    });
}

Gears& Gears::Of(Node& node)
{
    if (!node.gears) node.gears = std::make_unique<Gears>();
    return *node.gears;
}

void Gears::UpdateDisplay(Node& node)
{
    const bool hidden = node.gears && !node.gears->Shows();
    if (hidden == node.hiddenByPage) return;
    node.hiddenByPage = hidden;
    node.UpdateShown();
}

void Gears::Follow(Node& node, const Controller& changed)
{
    UpdateDisplay(node);
    node.PageChanged(changed);
    if (!node.gears) return;
    for (const auto& [attribute, usual] : node.gears->designed) {
        const std::string* value = nullptr;
        bool concerned = false;
        // Every controller with a value for the attribute is asked, not just the changed one, so a
        // value stays while another controller's page still calls for it. If several match, the
        // last one wins.
        for (const Value& each : node.gears->values) {
            if (each.attribute != attribute || !each.controller) continue;
            concerned |= each.controller.Address() == &changed;
            if (each.page == each.controller->GetSelectedIndex()) value = &each.value;
        }
        if (concerned) node.Set(attribute, value ? *value : usual);
    }
}

}
