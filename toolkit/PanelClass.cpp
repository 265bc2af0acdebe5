/*
 * Keeps the list of panel classes and finds them by name or by type, and within a class its nodes
 * and clicks by name. A search without a match gives null.
 */
#include "toolkit/PanelClass.h"

#include <algorithm>
#include <stdexcept>

namespace ui {

namespace {

// Filled before main, from many files.
std::vector<std::unique_ptr<PanelClass>>& Classes()
{
    // Made on first use, so it exists whichever file registers first, and never destroyed, so it
    // outlasts the other statics.
    static auto& classes = *new std::vector<std::unique_ptr<PanelClass>>;
    return classes;
}

template <class Key>
const PanelClass* FindBy(const Key& key, Key PanelClass::* field)
{
    const auto found = std::ranges::find_if(Classes(), [&](const auto& each) { return (*each).*field == key; });
    return found == Classes().end() ? nullptr : found->get();
}

}

const std::vector<std::unique_ptr<PanelClass>>& PanelClass::All()
{
    return Classes();
}

const PanelClass* PanelClass::Find(std::string_view name)
{
    return FindBy(std::string(name), &PanelClass::name);
}

const PanelClass* PanelClass::Of(std::type_index type)
{
    return FindBy(type, &PanelClass::type);
}

PanelClass& PanelClass::Register(PanelClass added)
{
    // Each class has its own heap object, so the returned reference stays valid when the vector
    // grows.
    return *Classes().emplace_back(std::make_unique<PanelClass>(std::move(added)));
}

const PanelClass::NodeField* PanelClass::FindNode(std::string_view node) const
{
    const auto found = std::ranges::find(nodes, node, &NodeField::name);
    return found == nodes.end() ? nullptr : &*found;
}

const PanelClass::Click* PanelClass::FindClick(std::string_view click) const
{
    const auto found = std::ranges::find(clicks, click, &Click::name);
    return found == clicks.end() ? nullptr : &*found;
}

}
