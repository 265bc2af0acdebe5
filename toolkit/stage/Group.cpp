/*
 * Lays out and backs some of its parent's children without holding them: a member is a child of
 * the parent whose group points here. Measure and Arranged therefore hand the parent to Layout
 * with this group as the filter, and without a parent the group is empty.
 */
#include "toolkit/stage/Group.h"

#include "toolkit/design/Theme.h"
#include "toolkit/stage/Layout.h"

#include <stdexcept>

namespace ui {

void Group::SetFlow(const Flow& value)
{
    flow = value;
    Resize();
}

std::vector<Ref<Node>> Group::GetMembers() const
{
    std::vector<Ref<Node>> members;
    if (parent)
        for (Node* each : parent->Children())
            if (each->group == this) members.push_back(each);
    return members;
}

bool Group::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "look") {
        skin = Theme::FindSkin(value);
        if (!skin) throw std::invalid_argument("the theme has no look \"" + value + '"');
        return true;
    }
    if (flow.Set(attribute, value)) return Resize(), true;
    return Node::Set(attribute, value);
}

Vector2 Group::Measure(float width)
{
    return parent ? Layout::Measure(flow, *parent, this, width) : Vector2(0);
}

void Group::Arranged()
{
    if (parent) Layout::Arrange(flow, *parent, this, size);
}

void Group::UpdateActive()
{
    Node::UpdateActive();
    // Members hang below the parent and not below the group, so they are told one by one; each ref
    // is checked since one member may end another.
    for (const Ref<Node>& member : GetMembers())
        if (member) member->UpdateActive();
}

void Group::Draw(engine::Canvas& canvas)
{
    // Only the ground: the parent draws the members in its own loop.
    if (skin) skin->Draw(canvas, {0, 0, size.x, size.y});
}

bool Group::TakesTouches() const
{
    return skin || Node::TakesTouches();
}

}
