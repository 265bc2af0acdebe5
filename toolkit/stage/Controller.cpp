/*
 * Keeps the pages of a controller and which of them is selected. The index setters go through
 * Select, which writes the new index, lets the bound nodes follow through Gears and then moves the
 * driven controllers, before SetSelectedIndex raises onChange. Adding, removing or clearing pages
 * adjusts the index without telling nodes or handlers.
 */
#include "toolkit/stage/Controller.h"

#include "engine/Log.h"
#include "toolkit/stage/Container.h"
#include "toolkit/stage/Gears.h"

#include <algorithm>

namespace ui {

Ref<Container> Controller::GetOwner() const
{
    return owner;
}

void Controller::SetSelectedIndex(int index)
{
    if (!Select(index)) return;
    Event event(owner);
    onChange.Raise(event);
}

void Controller::SetSelectedIndexSilently(int index)
{
    // Only this controller is silent: those it drives still raise their own onChange.
    Select(index);
}

bool Controller::Select(int index)
{
    if (index == selected) return false;
    if (index < -1 || index >= CountPages()) {
        if (owner) engine::Log::Warning("controller {} has no page {}", name, index);
        return false;
    }
    // Written before anyone is told, so that two controllers that drive each other come to rest:
    // the call that comes back finds index == selected.
    previous = selected;
    selected = index;
    // What follows may select another page, which then has told the rest.
    const std::vector<Ref<Node>> following = nodes;
    for (const Ref<Node>& node : following)
        if (node && selected == index) Gears::Follow(*node, *this);
    for (const Ref<Controller>& other : std::vector(driven))
        if (other && index < other->CountPages()) other->SetSelectedIndex(index);
    // False when a follower has selected another page meanwhile: that inner call has seen to its
    // own event, and the outer one must not raise a late one.
    return selected == index;
}

std::string Controller::GetSelectedPage() const
{
    return selected >= 0 && selected < CountPages() ? pages[selected].name : std::string();
}

void Controller::SetSelectedPage(std::string_view page)
{
    const int index = FindPage(page);
    if (index >= 0)
        SetSelectedIndex(index);
    else if (owner)
        engine::Log::Warning("controller {} has no page \"{}\"", name, page);
}

int Controller::FindPage(std::string_view page) const
{
    const auto found = std::ranges::find(pages, page, &Page::name);
    return found == pages.end() ? -1 : static_cast<int>(found - pages.begin());
}

void Controller::AddPage(std::string page, int index)
{
    index = std::clamp(index, 0, CountPages());
    pages.insert(pages.begin() + index, {std::to_string(lastId++), std::move(page)});
    // The same page stays selected.
    if (selected >= index) selected++;
}

void Controller::RemovePage(int index)
{
    if (index < 0 || index >= CountPages()) return;
    pages.erase(pages.begin() + index);
    // With three pages and 2 selected, removing 0 or 2 gives 1; removing the only page gives -1.
    if (selected > index || selected >= CountPages()) selected--;
}

void Controller::ClearPages()
{
    pages.clear();
    selected = -1;
}

void Controller::Drive(Ref<Controller> other)
{
    driven.push_back(other);
}

void Controller::Bind(Node& node)
{
    std::erase_if(nodes, [](const Ref<Node>& each) { return !each; });
    if (std::ranges::find(nodes, Ref<Node>(&node)) == nodes.end()) nodes.push_back(&node);
}

}
