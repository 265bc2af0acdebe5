/*
 * Keeps a long list cheap: items exist for the rows near the view, and padding stands in for the
 * rest. Refill takes a new count and filler and fills the items that are there; after that
 * LateUpdate has Follow work out the wanted range from the scroll position, and MakeOnly returns
 * and adds items to match it. Child i of the list is row first + i, and each change of the
 * children has to keep that true. A filler may start the list anew while it runs, and then the
 * callers up the chain stop at once.
 */
#include "toolkit/widgets/Rows.h"

#include "toolkit/stage/Layout.h"
#include "toolkit/stage/Touch.h"

#include <algorithm>
#include <cmath>

namespace ui {

void Rows::Show(const Ref<List>& list, int count, const std::string& url, Fill fill)
{
    const Ref<Rows> there = list->Owner().Get<Rows>();
    (there ? there : list->Owner().Add<Rows>())->Refill(count, url, std::move(fill));
}

int Rows::Of(const Ref<Node>& item)
{
    const Ref<Rows> rows = item->GetParent()->Owner().Get<Rows>();
    return item->GetIndex() + (rows ? rows->first : 0);
}

void Rows::Refill(int wanted, const std::string& itemUrl, Fill filled)
{
    if (count == 0 || url != itemUrl) Own().ReturnItems();
    count = wanted;
    url = itemUrl;
    fill = std::make_shared<const Fill>(std::move(filled));
    // Cuts off the rows past a smaller count before the filler runs, so it is not asked for a row
    // that is gone. Nothing is added here, as the end lies no further than the last item.
    MakeOnly(first, std::min(first + Own().CountChildren(), count));
    for (int i = 0; i < Own().CountChildren(); i++) {
        Touch::Refill(*Own().GetChild(i));
        if (!FillRow(Own().GetChild(i).As<Container>(), first + i)) return;
    }
    Follow();
}

void Rows::End()
{
    count = first = 0;
    fill = nullptr;
    KeepRoom();
}

void Rows::LateUpdate()
{
    if (count > 0) Follow();
}

int Rows::Columns() const
{
    const Flow& flow = Own().GetFlow();
    const Scroll* scroll = Own().GetScroll();
    if (flow.kind != Flow::Kind::Grid || !scroll || Own().CountChildren() == 0) return 1;
    const float room = scroll->GetContentSize().x - flow.padding[0] - flow.padding[2];
    return Layout::ColumnsOf(flow, room, Own().GetChild(0)->GetWidth());
}

float Rows::Step() const
{
    // Needs a first child, so callers see to that before. At least 1, because Follow divides by
    // it.
    return std::max(Own().GetChild(0)->GetHeight() + Own().GetFlow().gap.y, 1.f);
}

void Rows::Follow()
{
    // A line on each side is ready before it is seen. A short list has all of its rows.
    constexpr int Spare = 1, Short = 30;
    const Scroll* scroll = Own().GetScroll();
    if (count <= Short || !scroll) return MakeOnly(0, count);
    // One row has to exist before there is a height to reckon with.
    if (Own().CountChildren() == 0 && !Add(first = 0, 0)) return;
    // Nobody lays out what is hidden: it would be as high as all of its rows.
    if (!Own().IsShown()) return KeepRoom();
    const int columns = Columns(), lines = (count + columns - 1) / columns;
    const float step = Step(), view = scroll->GetViewSize().y;
    const float top = std::clamp(scroll->GetPosition().y, 0.f, std::max(lines * step - view, 0.f));
    // With steps of 100, a view of 500 and the list scrolled to 1000, this gives 9 and the end 16:
    // rows 9 to 15 in one column.
    const int from = std::clamp(static_cast<int>(top / step) - Spare, 0, lines - 1);
    const int end = static_cast<int>(std::ceil((top + view) / step)) + Spare;
    MakeOnly(from * columns, std::min(end * columns, count));
}

void Rows::MakeOnly(int from, int end)
{
    ui::List& list = Own();
    const int firstNow = first, endNow = first + list.CountChildren();
    if (from == firstNow && end == endNow) return KeepRoom();
    // Whoever asks for a size meanwhile must not find the list shorter than the place where it stands.
    if (const Scroll* scroll = list.GetScroll()) SetRoom(above, below + scroll->GetContentSize().y);
    // Backwards, so that the places of the children still to be looked at do not shift.
    for (int row = endNow; row-- > firstNow;)
        if (row < from || row >= end) list.ReturnItem(list.GetChild(row - firstNow));
    // What stays lies in a piece.
    const int stays = std::clamp(firstNow, from, std::max(from, end));
    // From 10..19 to 8..17, rows 18 and 19 are returned, 8 and 9 go in at places 0 and 1, and the
    // second loop finds nothing to add. From 10..19 to 12..21 it is the second loop that adds 20
    // and 21.
    first = from;
    for (int row = from; row < std::min(stays, end); row++)
        if (!Add(row, row - from)) return;
    for (int row = from + list.CountChildren(); row < end; row++)
        if (!Add(row, row - from)) return;
    KeepRoom();
}

bool Rows::Add(int row, int index)
{
    const Ref<Container> item = Own().AddItem(url, index);
    return !item || FillRow(item, row);
}

bool Rows::FillRow(const Ref<Container>& item, int row)
{
    // The copy keeps the filler alive while it runs, even if it replaces itself, and so its
    // address can't be taken by the new one that it is compared with.
    const std::shared_ptr<const Fill> now = fill;
    (*now)(item, row);
    return fill == now;
}

void Rows::KeepRoom()
{
    const int columns = Columns(), shown = Own().CountChildren();
    const float step = shown > 0 ? Step() : 0;
    const float wantedAbove = static_cast<float>(first / columns) * step;
    // Rounded up to whole lines: of 100 rows in 3 columns, with 12 shown from row 6, 28 lines lie
    // below and 2 above.
    const float wantedBelow = static_cast<float>((count - first - shown + columns - 1) / columns) * step;
    SetRoom(wantedAbove, wantedBelow);
}

void Rows::SetRoom(float wantedAbove, float wantedBelow)
{
    if (wantedAbove == above && wantedBelow == below) return;
    Flow flow = Own().GetFlow();
    // Both are zero only while the padding is still the list's own, so this is the moment to
    // remember it.
    if (above == 0 && below == 0) edge[0] = flow.padding[1], edge[1] = flow.padding[3];
    above = wantedAbove;
    below = wantedBelow;
    flow.padding[1] = edge[0] + above;
    flow.padding[3] = edge[1] + below;
    Own().SetFlow(flow);
}

void Rows::ScrollTo(int row, bool smooth)
{
    Scroll* scroll = Own().GetScroll();
    if (!scroll || row < 0 || row >= count || Own().CountChildren() == 0) return;
    const float top = static_cast<float>(row / Columns()) * Step(), bottom = top + Step() - Own().GetFlow().gap.y;
    const float now = scroll->GetPosition().y, view = scroll->GetViewSize().y;
    // Scrolls no further than needed, and the top wins if a row is higher than the view. With rows
    // of 100 without gaps and a view of 500 at 0, row 7 ends at 800 and moves the list to 300.
    scroll->SetPosition({0, std::min(std::max(now, bottom - view), top)}, smooth);
}

}
