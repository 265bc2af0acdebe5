#pragma once

#include "toolkit/stage/Event.h"

#include <string>
#include <string_view>
#include <vector>

namespace ui {

class Container;

// The pages of a component, of which one is selected or none (-1). Its pages show and hide nodes, and change their
// places, texts, colours and icons, before onChange is raised. Whoever writes the index raises it, and only by a real
// change.
class Controller : public engine::Tracked {
public:
    Controller(Container* owner, std::string name) : owner(owner), name(std::move(name)) {}

    const std::string& GetName() const { return name; }
    Ref<Container> GetOwner() const;

    int GetSelectedIndex() const { return selected; }
    // A page that isn't there is logged and ignored.
    void SetSelectedIndex(int index);
    void SetSelectedIndexSilently(int index);
    int GetPreviousIndex() const { return previous; }

    // The name of the selected page, or empty.
    std::string GetSelectedPage() const;
    void SetSelectedPage(std::string_view page);

    int CountPages() const { return static_cast<int>(pages.size()); }
    const std::string& GetPageName(int index) const { return pages.at(index).name; }
    const std::string& GetPageId(int index) const { return pages.at(index).id; }
    bool HasPage(std::string_view page) const { return FindPage(page) >= 0; }
    int FindPage(std::string_view page) const;
    // Neither selects it nor raises anything.
    void AddPage(std::string name) { AddPage(std::move(name), CountPages()); }
    void AddPage(std::string name, int index);
    void RemovePage(int index);
    void ClearPages();

    // From now on the other one follows to the page with the same index.
    void Drive(Ref<Controller> other);
    // A node that changes with its pages.
    void Bind(Node& node);

    Signal onChange;

private:
    friend class Container;
    struct Page {
        std::string id, name;
    };

    bool Select(int index);

    Container* owner;
    std::string name;
    std::vector<Page> pages;
    std::vector<Ref<Controller>> driven;
    std::vector<Ref<Node>> nodes;
    int selected = -1, previous = -1;
    int lastId = 0;
};

}
