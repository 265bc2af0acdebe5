/*
 * Shows items as children and keeps returned ones in a pool, one queue for each design address, to
 * be used again. AddItem takes from the front of a queue or builds a new node; Return takes a
 * child off and queues it. A click climbs from the node that was hit to the item, then selects the
 * matching page and raises onItemClick. The selection lives in those items that are buttons, not
 * in the list.
 */
#include "toolkit/widgets/List.h"

#include "engine/Log.h"
#include "toolkit/design/Package.h"
#include "toolkit/stage/Touch.h"
#include "toolkit/widgets/Builder.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Rows.h"

#include <algorithm>
#include <ranges>

namespace ui {

Ref<Container> List::AddItem(const std::string& url, int index)
{
    const std::string& address = url.empty() ? itemUrl : url;
    auto& waiting = pool[address];
    // Passes over entries that have ended or lost their pool mark while waiting.
    while (!waiting.empty() && (!waiting.front() || !waiting.front()->pooledAs))
        waiting.pop_front();
    Ref<Container> item;
    if (waiting.empty()) {
        item = Builder::CreateFrom(address, &Owner());
    } else {
        item = waiting.front();
        waiting.pop_front();
    }
    if (!item) {
        engine::Log::Once(engine::LogLevel::Error, "there is no design for items at \"" + address + '"');
        return {};
    }
    item->visible = true;
    // Points at the key in the map, which stays put while other addresses are added. Return finds
    // the right queue through it.
    item->pooledAs = &pool.find(address)->first;
    Add(*item, index);
    return item;
}

void List::Return(Ref<Node> item, bool isNext)
{
    if (!item || item->parent != this) return;
    Touch::Refill(*item);
    Drop(*item);
    item->UpdateActive();
    // Its script may have ended it.
    if (!item || !item->pooledAs) return;
    auto& waiting = pool.find(*item->pooledAs)->second;
    waiting.insert(isNext ? waiting.begin() : waiting.end(), item.As<Container>());
}

void List::ReturnItems()
{
    // A copy, because Return changes the children while the loop runs.
    const std::vector items(Children());
    // From last to first, each put in front: A, B, C go in as C, B, A and so wait as A, B, C.
    for (Node* each : items | std::views::reverse)
        Return(each, true);
    if (const Ref<Rows> rows = Owner().Get<Rows>()) rows->End();
}

int List::GetSelectedIndex() const
{
    for (int i = 0; i < CountChildren(); i++)
        if (const auto button = GetChild(i).As<Button>(); button && button->IsSelected()) return i;
    return -1;
}

void List::SetSelectedIndex(int index)
{
    for (int i = 0; i < CountChildren(); i++)
        if (const auto button = GetChild(i).As<Button>()) button->SetSelected(i == index);
}

void List::SetPages(Ref<Controller> controller)
{
    pages = controller;
    if (!controller) return;
    controller->Bind(*this);
    PageChanged(*controller);
}

void List::PageChanged(const Controller& controller)
{
    if (pages.Address() == &controller) SetSelectedIndex(controller.GetSelectedIndex());
}

void List::Clicked(Event& event)
{
    Node* item = event.origin.Get();
    while (item && item->parent != this)
        item = item->parent;
    // A click on the list itself meets no item and is dropped.
    if (!item) return;
    Event told = event;
    told.sender = this;
    told.origin = item;
    ItemClicked(told);
}

void List::ItemClicked(Event& event)
{
    const int index = event.origin->GetIndex();
    // The page is selected first, so that the click handlers already find it so.
    if (pages && index < pages->CountPages()) pages->SetSelectedIndex(index);
    onItemClick.Raise(event);
}

void List::ScrollTo(int index, bool smooth)
{
    if (const Ref<Rows> rows = Owner().Get<Rows>(); rows && rows->count > 0) return rows->ScrollTo(index, smooth);
    if (GetScroll() && GetChild(index)) GetScroll()->ScrollTo(GetChild(index), smooth);
}

void List::ResizeToFit(int items)
{
    const int last = std::min(items, CountChildren()) - 1;
    const float* padding = GetFlow().padding;
    const bool across = GetFlow().kind == Flow::Kind::Row;
    Vector2 end{};
    // Takes the furthest edge of the items, not a sum. In a column whose last item stands at 110
    // and is 50 high, with 8 in padding[3], the height becomes 168. With no items only the padding
    // is left.
    for (int i = 0; i <= last; i++)
        end = glm::max(end, GetChild(i)->GetPlace() + GetChild(i)->GetSize());
    if (across)
        SetWidth(end.x + padding[2]);
    else
        SetHeight(end.y + padding[3]);
}

void List::SetLineGap(float gap)
{
    Flow changed = GetFlow();
    changed.gap.y = gap;
    SetFlow(changed);
}

void List::SetColumnGap(float gap)
{
    Flow changed = GetFlow();
    changed.gap.x = gap;
    SetFlow(changed);
}

bool List::Set(std::string_view attribute, const std::string& value)
{
    if (attribute == "item") return SetItemUrl(Package::Resolve(value, GetPackageName())), true;
    return Container::Set(attribute, value);
}

}
