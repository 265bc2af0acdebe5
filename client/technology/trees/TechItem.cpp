/*
 * Passes a tap on the panel to the callback, with the id that was set last.
 */
#include "client/technology/trees/TechItem.h"

void TechItem::SetData(int32_t tech, Clicked clicked)
{
    _tech = tech;
    _clicked = std::move(clicked);
    SkeinPanel::SetData();
}

void TechItem::Start()
{
    Panel->onClick.Add(this, [this](ui::Event&) { _clicked(_tech); });
    SetStart();
}
