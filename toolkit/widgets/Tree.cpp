/*
 * Keeps a hierarchy of branches under a top that has no row, and mirrors its visible part as rows
 * of the list. A branch can hold a row only while the folders above it are open. Add and SetOpen
 * find the index where new rows belong, and Show inserts a branch and its open contents from there
 * on. A click goes the other way, from the row to its branch through GetBranch.
 */
#include "toolkit/widgets/Tree.h"

#include "engine/object/Step.h"

#include <algorithm>

namespace ui {

Tree::Tree()
{
    top.folder = top.open = true;
}

Tree::Branch& Tree::Add(Branch* folder, bool isFolder, std::any data, std::string url)
{
    Branch& parent = folder ? *folder : top;
    // Asked before the branch is added: in an open parent, EndOf would otherwise follow the new
    // branch, which has no row yet, and give 0.
    const int index = EndOf(parent);
    Branch& added = *parent.branches.emplace_back(std::make_unique<Branch>());
    added.parent = &parent;
    added.folder = isFolder;
    added.data = std::move(data);
    added.url = std::move(url);
    if (parent.open && (&parent == &top || parent.row)) Show(added, index);
    return added;
}

void Tree::Clear()
{
    ReturnItems();
    top.branches.clear();
}

int Tree::EndOf(const Branch& branch) const
{
    // An open folder at index 2 with two leaves at 3 and 4 gives 5, by way of its last leaf.
    if (branch.open && !branch.branches.empty()) return EndOf(*branch.branches.back());
    return branch.row ? branch.row->GetIndex() + 1 : 0;
}

int Tree::Show(Branch& branch, int index)
{
    branch.row = AddItem(branch.url, index);
    if (!branch.row) return index;
    Placing placing = branch.row->GetPlacing();
    placing.offset.x = indent * static_cast<float>(branch.GetDepth());
    branch.row->SetPlacing(placing);
    Draw(branch);
    index++;
    if (branch.open)
        for (const auto& each : branch.branches)
            index = Show(*each, index);
    return index;
}

void Tree::Hide(Branch& branch)
{
    // The branch's own row stays. Open marks stay too, so Show later brings inner folders back as
    // they were.
    for (const auto& each : branch.branches) {
        Hide(*each);
        ReturnItem(each->row);
        each->row = {};
    }
}

void Tree::Draw(Branch& branch)
{
    if (draw && branch.row) engine::RunStep([&] { draw(branch, *branch.row); });
}

void Tree::SetOpen(Branch& folder, bool open)
{
    if (!folder.folder || folder.open == open) return;
    // Kept even without a row: Show then unfolds the folder once those above it are opened.
    folder.open = open;
    if (!folder.row) return;
    if (open) {
        int index = folder.row->GetIndex() + 1;
        for (const auto& each : folder.branches)
            index = Show(*each, index);
    } else {
        Hide(folder);
    }
    Draw(folder);
}

namespace {

Tree::Branch* FindRow(const Tree::Branch& above, const Ref<Node>& row)
{
    for (const auto& each : above.GetBranches()) {
        if (each->GetRow() == row) return each.get();
        if (Tree::Branch* found = FindRow(*each, row)) return found;
    }
    return nullptr;
}

}

Tree::Branch* Tree::GetBranch(const Ref<Node>& row) const
{
    // An empty row would equal that of the first branch that isn't shown.
    return row ? FindRow(top, row) : nullptr;
}

void Tree::ItemClicked(Event& event)
{
    if (Branch* branch = GetBranch(event.origin)) SetOpen(*branch, !branch->open);
    List::ItemClicked(event);
}

}
