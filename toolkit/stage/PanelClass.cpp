/*
 * Holds the registry of panel classes: a list that owns them, and two maps that find them by name
 * or by type. Register fills all three, and a search for something unknown gives null.
 */
#include "toolkit/stage/PanelClass.h"

#include <algorithm>
#include <unordered_map>

namespace ui {

namespace {

// Filled before main, from many files.
struct Classes {
    std::vector<std::unique_ptr<PanelClass>> all;
    std::unordered_map<std::string_view, PanelClass*> byName;
    std::unordered_map<std::type_index, PanelClass*> byType;
};

Classes& GetClasses()
{
    // Made on first use, because initialisers in different source files have no fixed order among
    // them, and never destroyed.
    static auto& classes = *new Classes;
    return classes;
}

}

const std::vector<std::unique_ptr<PanelClass>>& PanelClass::All()
{
    return GetClasses().all;
}

const PanelClass* PanelClass::Find(std::string_view name)
{
    const auto found = GetClasses().byName.find(name);
    return found == GetClasses().byName.end() ? nullptr : found->second;
}

const PanelClass* PanelClass::Of(std::type_index type)
{
    const auto found = GetClasses().byType.find(type);
    return found == GetClasses().byType.end() ? nullptr : found->second;
}

PanelClass& PanelClass::Register(PanelClass added)
{
    // Each class has its own allocation, so pointers stay valid while the list grows. The key in
    // byName is only a view of panel.name, so that name must not change later.
    PanelClass& panel = *GetClasses().all.emplace_back(std::make_unique<PanelClass>(std::move(added)));
    GetClasses().byName[panel.name] = &panel;
    GetClasses().byType[panel.type] = &panel;
    return panel;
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
