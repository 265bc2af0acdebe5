/*
 * Finds the sizes and places of nodes in two passes. Settle climbs to the topmost node, asks its
 * size through SizeOf and hands it to Put; nodes with children come back here through Measure for
 * sizes and through Arranged for places. Both passes run the same Arrangement over the same
 * filtered children, but Measure gives a height of -1 and keeps only the total, while Arrange puts
 * the items in place. A negative size in a Placing means that the content decides.
 */
#include "toolkit/stage/Layout.h"

#include "engine/text/Culture.h"
#include "toolkit/design/Values.h"
#include "toolkit/stage/Group.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace ui {

namespace {

using Anchor = Placing::Anchor;

// Scratch values of one solve: only Put carries them to the node, so measuring moves nothing.
struct Item {
    Node* node;
    const Placing& placing;
    Vector2 place{}, size{};
};

Vector2 Paddings(const Flow& flow)
{
    return {flow.padding[0] + flow.padding[2], flow.padding[1] + flow.padding[3]};
}

// Where something stands on one axis, and how large it is there.
void Anchored(Anchor anchor, float room, float offset, float& place, float& size)
{
    // With room 100, size 30 and offset 5, Centre gives 40, End 65 and the default 5; Stretch
    // begins at 5 and becomes 95 large. End counts its offset inwards from the far edge.
    switch (anchor) {
    case Anchor::Centre:
        place = (room - size) / 2 + offset;
        break;
    case Anchor::End:
        place = room - size - offset;
        break;
    case Anchor::Stretch:
        place = offset;
        size = std::max(room - offset, 0.f);
        break;
    default:
        place = offset;
    }
}

// Items of one component or group that are shown, in their order.
class Arrangement {
public:
    Arrangement(const Flow& flow, std::vector<Item> items) : flow(flow), items(std::move(items)) {}

    // A height below zero is as high as it gets. Gives the size of everything together.
    Vector2 Solve(Vector2 room)
    {
        switch (flow.kind) {
        case Flow::Kind::Row:
            return SolveRow(room);
        case Flow::Kind::Column:
            return SolveColumn(room);
        case Flow::Kind::Grid:
            return SolveGrid(room);
        default:
            return SolveStack(room);
        }
    }
    const std::vector<Item>& Items() const { return items; }

private:
    float Grow(const Item& item, int axis) const { return item.placing.size[axis] < 0 ? item.placing.grow : 0; }
    static bool GivesWay(const Item& item) { return item.placing.size.x < 0 && !item.placing.firm; }

    // Shares out what the others leave; returns the room that nobody takes.
    float Share(int axis, float room)
    {
        // There is one gap fewer than items; the max keeps an empty list from wrapping below zero.
        float taken = flow.gap[axis] * static_cast<float>(std::max<size_t>(items.size(), 1) - 1), grow = 0, soft = 0;
        for (const Item& item : items) {
            grow += Grow(item, axis);
            if (Grow(item, axis) == 0) taken += item.size[axis];
            if (Grow(item, axis) == 0 && GivesWay(item)) soft += item.size[axis];
        }
        // With room 260, two gaps of 10 and a fixed item of 90, 150 is left: items that grow by 1
        // and 2 get 50 and 100. If 30 is missing instead, soft widths of 40 and 80 give way in
        // proportion, to 30 and 60, though not below their least.
        const float left = room - taken;
        for (Item& item : items) {
            if (const float share = Grow(item, axis); share > 0)
                item.size[axis] = std::max(left * share / grow, item.placing.least[axis]);
            else if (left < 0 && soft > 0 && axis == 0 && GivesWay(item))
                item.size.x = std::max(item.size.x + left * item.size.x / soft, item.placing.least.x);
        }
        return grow > 0 ? 0 : std::max(left, 0.f);
    }

    // Where a line begins that leaves some room.
    float Begin(float left) const
    {
        return flow.align == Flow::Align::Centre ? left / 2 : flow.align == Flow::Align::End ? left : 0;
    }

    // One behind the other along the axis.
    float Line(int axis, float left)
    {
        float place = Begin(left);
        float gap = flow.gap[axis];
        // 60 left among four items adds 20 to each gap; a single item stays at the start.
        if (flow.align == Flow::Align::Between && items.size() > 1) gap += left / static_cast<float>(items.size() - 1);
        for (Item& item : items) {
            // An item's offset moves it alone, not those behind it.
            item.place[axis] = place + item.placing.offset[axis];
            place += item.size[axis] + gap;
        }
        return items.empty() ? 0 : place - gap;
    }

    Anchor AcrossOf(const Item& item, int axis, Anchor forFixed) const
    {
        // The item's own anchor goes before the flow's. An item of fixed size isn't stretched, and
        // takes forFixed instead.
        Anchor anchor = axis == 0 ? item.placing.across : item.placing.down;
        if (anchor == Anchor::None) anchor = flow.across;
        return anchor == Anchor::Stretch && item.placing.size[axis] >= 0 ? forFixed : anchor;
    }

    Vector2 SolveRow(Vector2 room)
    {
        const float gaps = flow.gap.x * static_cast<float>(std::max<size_t>(items.size(), 1) - 1);
        float natural = gaps;
        for (Item& item : items) {
            item.size = Layout::SizeOf(*item.node, room.x);
            natural += item.size.x;
        }
        const float left = Share(0, room.x);
        float height = 0;
        for (Item& item : items) {
            // Heights wait until Share has settled the widths, since a narrower item can need more
            // height.
            item.size.y = Layout::SizeOf(*item.node, item.size.x).y;
            height = std::max(height, item.size.y);
        }
        const float end = Line(0, left);
        // Mirrored within the line: widths 30 and 50 with a gap of 10 stand at 0 and 40 and end at
        // 90, so they move to 60 and 0.
        if (flow.reads && engine::IsRightToLeft())
            for (Item& item : items)
                item.place.x = Begin(left) + end - item.place.x - item.size.x;
        const float whole = room.y < 0 ? height : room.y;
        for (Item& item : items)
            Anchored(AcrossOf(item, 1, Anchor::Centre), whole, item.placing.offset.y, item.place.y, item.size.y);
        // natural was summed before Share, so the row asks for what its items need and not for
        // what they were given.
        return {std::min(natural, room.x), height};
    }

    Vector2 SolveColumn(Vector2 room)
    {
        float width = 0;
        for (Item& item : items) {
            item.size = Layout::SizeOf(*item.node, room.x);
            // Taken before Anchored may stretch the item, or a column measured in unlimited room
            // would ask for all of it.
            width = std::max(width, item.size.x);
            Anchored(AcrossOf(item, 0, Anchor::Start), room.x, item.placing.offset.x, item.place.x, item.size.x);
            item.size.y = Layout::SizeOf(*item.node, item.size.x).y;
        }
        // While measuring there is no height to share out, so the items keep their own.
        const float left = room.y < 0 ? 0 : Share(1, room.y);
        return {width, Line(1, left)};
    }

    Vector2 SolveStack(Vector2 room)
    {
        const Anchor fixed = flow.kind == Flow::Kind::Stack ? Anchor::Centre : Anchor::Start;
        // In a stack an item without a size fills the room; in a free flow it keeps its measured
        // size and starts at the top left.
        const Anchor open = flow.kind == Flow::Kind::Stack ? Anchor::Stretch : Anchor::Start;
        Vector2 whole{};
        for (Item& item : items) {
            item.size = Layout::SizeOf(*item.node, room.x);
            whole = glm::max(whole, item.size + item.placing.offset);
        }
        const float height = room.y < 0 ? whole.y : room.y;
        for (Item& item : items) {
            const Placing& placing = item.placing;
            Anchor across = placing.across, down = placing.down;
            if (across == Anchor::None) across = placing.size.x < 0 ? open : fixed;
            if (down == Anchor::None) down = placing.size.y < 0 ? open : fixed;
            Anchored(across, room.x, placing.offset.x, item.place.x, item.size.x);
            // The stretched width may change the height, which the next step needs.
            if (across == Anchor::Stretch) item.size.y = Layout::SizeOf(*item.node, item.size.x).y;
            Anchored(down, height, placing.offset.y, item.place.y, item.size.y);
        }
        return whole;
    }

    // So many equal columns, or as many of the items' own width as there is room for.
    Vector2 SolveGrid(Vector2 room)
    {
        int columns = flow.columns;
        // Room 320 with three columns and gaps of 10 gives 100 each.
        float width = columns > 0 ? (room.x - flow.gap.x * (columns - 1)) / columns : 0;
        if (columns <= 0) {
            for (const Item& item : items)
                width = std::max(width, Layout::SizeOf(*item.node, room.x).x);
            columns = Layout::ColumnsOf(flow, room.x, width);
        }
        float y = 0;
        for (size_t first = 0; first < items.size(); first += columns) {
            const size_t end = std::min(first + columns, items.size());
            // Each row is aligned by what it leaves itself: in 320, a lone item of 100 in the last
            // row leaves 220 and begins at 110 when centred.
            const float begin = Begin(room.x + flow.gap.x - (width + flow.gap.x) * static_cast<float>(end - first));
            float height = 0;
            for (size_t i = first; i < end; i++) {
                Item& item = items[i];
                item.size = Layout::SizeOf(*item.node, width);
                Anchored(AcrossOf(item, 0, Anchor::Centre), width, item.placing.offset.x, item.place.x, item.size.x);
                // Anchored gave the place within the cell; here the cell's own corner is added.
                item.place += Vector2(begin + (width + flow.gap.x) * (i - first), y);
                height = std::max(height, item.size.y);
            }
            // Only now is the tallest item of the row known; items without a height of their own
            // fill it.
            for (size_t i = first; i < end; i++)
                items[i].size.y = items[i].placing.size.y < 0 ? height : items[i].size.y;
            y += height + flow.gap.y;
        }
        const float wide = std::min<float>(columns, items.size());
        return {std::max(0.f, (width + flow.gap.x) * wide - flow.gap.x), std::max(0.f, y - flow.gap.y)};
    }

    const Flow& flow;
    std::vector<Item> items;
};

}

int Layout::ColumnsOf(const Flow& flow, float room, float width)
{
    if (flow.columns > 0) return flow.columns;
    // A row of n columns needs only n - 1 gaps, so one gap is added to the room: (320 + 10) / 110
    // is 3. The 0.01 keeps an exact fit from being lost to rounding, and the lower limit of the
    // divisor avoids a division by zero.
    return std::max(1, engine::ToInt((room + flow.gap.x + 0.01f) / std::max(width + flow.gap.x, 1.f)));
}

void Layout::Settle(const Node& node)
{
    const Node* top = &node;
    while (const Node* above = top->Above())
        top = above;
    // Only the top's mark is read, so whatever makes a node below stale has to mark all above it
    // too.
    if (!top->stale) return;
    Node& root = const_cast<Node&>(*top);
    const Vector2 wanted = SizeOf(root, root.placing.size.x >= 0 ? root.placing.size.x : Flow::Unlimited);
    Put(root, root.place, wanted);
}

Vector2 Layout::SizeOf(Node& node, float width)
{
    // Two widths are remembered, as a row or column asks first with the whole room and again with
    // the final width.
    for (const auto& known : node.measured)
        if (known.width == width) return known.size;
    const Placing& placing = node.placing;
    Vector2 size = placing.size;
    if (size.x < 0 || size.y < 0) {
        const Vector2 content = node.Measure(size.x < 0 ? width : size.x);
        if (size.x < 0) size.x = content.x;
        if (size.y < 0) size.y = content.y;
    }
    size = glm::max(size, placing.least);
    node.measured[1] = node.measured[0];
    node.measured[0] = {width, size};
    return size;
}

void Layout::Put(Node& node, Vector2 place, Vector2 size)
{
    // A mere move needs no new arrangement, as the children's places count from their parent.
    node.place = place;
    if (!node.stale && node.size == size) return;
    node.size = size;
    // Cleared first, so that a mark set during Arranged isn't wiped out.
    node.stale = false;
    node.Arranged();
}

namespace {

bool TakesRoom(const Node& node)
{
    return node.IsVisible() && !node.IsHiddenByPage();
}

std::vector<Item> Collect(const std::vector<Node*>& children, const Group* group)
{
    // A null group picks the children that are in none.
    std::vector<Item> items;
    items.reserve(children.size());
    for (Node* child : children)
        if (child->GetGroup().Address() == group && TakesRoom(*child)) items.push_back({child, child->GetPlacing()});
    return items;
}

}

Vector2 Layout::Measure(const Flow& flow, const Container& parent, const Group* group, float width)
{
    Arrangement arrangement(flow, Collect(parent.Children(), group));
    const Vector2 padding = Paddings(flow);
    return arrangement.Solve({std::max(width - padding.x, 0.f), -1}) + padding;
}

void Layout::Arrange(const Flow& flow, const Container& parent, const Group* group, Vector2 size)
{
    Arrangement arrangement(flow, Collect(parent.Children(), group));
    const Vector2 room = glm::max(size - Paddings(flow), Vector2(0));
    arrangement.Solve(room);
    for (const Item& item : arrangement.Items())
        Put(*item.node, item.place + Vector2(flow.padding[0], flow.padding[1]), item.size);
    // What is hidden takes no room, but has a size for whoever asks.
    for (Node* child : parent.Children())
        if (child->group == group && !TakesRoom(*child)) Put(*child, child->place, SizeOf(*child, room.x));
}

void Layout::ReadAnchors(std::string_view words, Placing& placing)
{
    Anchor both = Anchor::Centre, across = Anchor::None, down = Anchor::None;
    for (std::string_view word : Split(words)) {
        if (word == "left")
            across = Anchor::Start;
        else if (word == "right")
            across = Anchor::End;
        else if (word == "top")
            down = Anchor::Start;
        else if (word == "bottom")
            down = Anchor::End;
        else if (word == "fill")
            both = Anchor::Stretch;
        else if (word != "centre")
            throw std::invalid_argument("\"at\" takes left, right, top, bottom, centre and fill");
    }
    // A direction that isn't named takes both: "left" alone is centred down, "left" with "fill"
    // stretches down.
    placing.across = across == Anchor::None ? both : across;
    placing.down = down == Anchor::None ? both : down;
}

}
