#pragma once

#include "toolkit/List.h"

namespace ui {

// Folders and leaves. Only rows that are shown are children; a folder's row is drawn again when it opens or closes.
class Tree : public List {
public:
    class Branch : public engine::Tracked {
    public:
        Ref<Node> GetRow() const { return row; }
        Branch* GetParent() const { return parent; }
        bool IsFolder() const { return folder; }
        bool IsOpen() const { return open; }
        const std::vector<std::unique_ptr<Branch>>& GetBranches() const { return branches; }

        std::any data;

    private:
        friend class Tree;
        Branch* parent = nullptr;
        std::vector<std::unique_ptr<Branch>> branches;
        std::string url;
        Ref<Node> row;
        bool folder = false, open = false;
    };

    Tree();
    ~Tree() override;

    // Below a folder, or at the top.
    Branch& Add(Branch* parent, bool folder, std::any data = {}, std::string url = {});
    void Clear();
    void SetOpen(Branch& folder, bool open);
    Branch* GetBranch(const Node& row) const;
    Branch* GetSelected() const;

    // Fills a row: when it is first shown, and a folder's again when it opens or closes.
    std::function<void(Branch& branch, Node& row)> draw;
    // How far each level stands in.
    float indent = 32;

private:
    void ItemClicked(Event& event, Node& item) override;

    std::unique_ptr<Branch> top;
};

}
