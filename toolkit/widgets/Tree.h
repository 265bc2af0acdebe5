#pragma once

#include "toolkit/widgets/List.h"

#include <any>
#include <functional>
#include <memory>

namespace ui {

// Folders and leaves. Only rows that are shown are children; a folder's row is drawn again when it opens or closes.
class Tree : public List {
public:
    class Branch {
    public:
        Ref<Container> GetRow() const { return row; }
        // None at the top.
        Branch* GetParent() const { return parent && parent->parent ? parent : nullptr; }
        bool IsFolder() const { return folder; }
        bool IsOpen() const { return open; }
        int GetDepth() const { return parent && parent->parent ? parent->GetDepth() + 1 : 0; }
        const std::vector<std::unique_ptr<Branch>>& GetBranches() const { return branches; }

        std::any data;

    private:
        friend class Tree;
        Branch* parent = nullptr;
        std::vector<std::unique_ptr<Branch>> branches;
        std::string url;
        Ref<Container> row;
        bool folder = false, open = false;
    };

    Tree();

    // Below a folder, or at the top.
    Branch& Add(Branch* folder, bool isFolder, std::any data = {}, std::string url = {});
    void Clear();
    void SetOpen(Branch& folder, bool open);
    Branch* GetBranch(const Ref<Node>& row) const;

    // Fills a row: when it comes to be shown, and a folder's again when it opens or closes.
    std::function<void(Branch& branch, Container& row)> draw;
    // How far each level stands in.
    float indent = 32;

protected:
    void ItemClicked(Event& event) override;

private:
    // Its own row and those in it, from that index on; gives the index behind them.
    int Show(Branch& branch, int index);
    void Hide(Branch& branch);
    void Draw(Branch& branch);
    // Behind its own row and all below that are shown.
    int EndOf(const Branch& branch) const;

    Branch top;
};

}
