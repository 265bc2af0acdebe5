#pragma once

#include "client/ui/panels/SkeinPanel.h"

// Base of the panels with a hand that points at something.
class GuidePointer : public SkeinPanel {
public:
    Ref<ui::Container> Point;

    // The item of a list that carries this, or has this name. The list scrolls there.
    static Ref<ui::Node> FindItem(const Ref<ui::Node>& list, const std::string& data);

protected:
    // At a place of the stage, from the side where there is room.
    void PointAt(Vector2 place);
    static Vector2 MiddleOf(const ui::Node& target) { return target.ToStage(target.GetSize() / 2.f); }
};
