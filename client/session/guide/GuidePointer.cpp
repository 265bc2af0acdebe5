/*
 * Finds a list's item by its data and lays the hand on a stage position. PointAt works in the
 * panel's own coordinates.
 */
#include "client/session/guide/GuidePointer.h"

#include "toolkit/widgets/List.h"

static bool Carries(const ui::Node& item, const std::string& data)
{
    // The first type that fits decides: an item holding a string or number is never matched by
    // name. The number 7 matches "7".
    if (const auto* text = std::any_cast<std::string>(&item.data)) return *text == data;
    if (const auto* number = std::any_cast<int32_t>(&item.data)) return std::to_string(*number) == data;
    return item.GetName() == data;
}

Ref<ui::Node> GuidePointer::FindItem(const Ref<ui::Node>& node, const std::string& data)
{
    const Ref<ui::List> list = node.As<ui::List>();
    // A node that is no list casts to null, so the loop is skipped.
    for (int i = 0; list && i < list->CountChildren(); i++) {
        const Ref<ui::Node> item = list->GetChild(i);
        if (!Carries(*item, data)) continue;
        list->ScrollTo(i);
        return item;
    }
    return {};
}

void GuidePointer::PointAt(Vector2 place)
{
    constexpr float Near = 300;
    enum Direction { FromRight, FromLeft, FromBelow, FromAbove };
    const Vector2 at = Panel->FromStage(place), room = Panel->GetSize();
    const Ref<ui::Controller> direction = Point->GetController("Direction");
    // Height is tested before width, so corners count as top or bottom. In a panel 1000 high, y
    // 800 exceeds 700 and selects FromAbove. Away from all edges the last direction stays.
    if (at.y > room.y - Near)
        direction->SetSelectedIndex(FromAbove);
    else if (at.y < Near)
        direction->SetSelectedIndex(FromBelow);
    else if (at.x > room.x - Near)
        direction->SetSelectedIndex(FromLeft);
    else if (at.x < Near)
        direction->SetSelectedIndex(FromRight);
    Point->SetPlace(at - Point->GetSize() / 2.f);
    Point->SetVisible(true);
}
