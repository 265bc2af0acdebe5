#pragma once

#include "toolkit/stage/Container.h"

#include <deque>
#include <functional>
#include <map>

namespace ui {

// One node an item, of one design or several. Items that are returned to the pool come back in the order in which they
// went. Those of a list that is emptied come first: whoever fills it anew has each item where it was.
class List : public Container {
public:
    // The design for items that name none: "ui://package/name".
    const std::string& GetItemUrl() const { return itemUrl; }
    void SetItemUrl(std::string url) { itemUrl = std::move(url); }

    // From the pool, or a new one when the pool has none. At the end, or before the child with that index. None when
    // the address leads to no design.
    Ref<Container> AddItem(const std::string& url = {}) { return AddItem(url, CountChildren()); }
    Ref<Container> AddItem(const std::string& url, int index);
    // Back to the pool. The item is disabled and its routines end inside the call.
    void ReturnItem(Ref<Node> item) { Return(item, false); }
    void ReturnItems();

    // The single selected item, or -1. Writing it raises nothing.
    int GetSelectedIndex() const;
    void SetSelectedIndex(int index);
    // Items and pages in order: a click selects the page, the page selects the item.
    void SetPages(Ref<Controller> controller);

    void ScrollTo(int index, bool smooth = false);
    // As long as its items, or as the first so many.
    void ResizeToFit(int items = 1 << 30);
    void SetLineGap(float gap);
    void SetColumnGap(float gap);

    // Whichever item was clicked: the event's sender is the list, its origin the item.
    Signal onItemClick;

    bool Set(std::string_view attribute, const std::string& value) override;

protected:
    void Clicked(Event& event) override;
    void PageChanged(const Controller& controller) override;
    virtual void ItemClicked(Event& event);

private:
    void Return(Ref<Node> item, bool isNext);

    std::string itemUrl;
    std::map<std::string, std::deque<Ref<Container>>, std::less<>> pool;
    Ref<Controller> pages;
};

}
