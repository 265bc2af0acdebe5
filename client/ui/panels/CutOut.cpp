/*
 * Widens the side padding of a screen's outermost groups by the size of the cut-out. It adds to
 * the padding that is there, so call it once for each screen.
 */
#include "client/ui/panels/CutOut.h"

#include "client/core/SystemInfoConfig.h"
#include "toolkit/stage/Group.h"

void KeepClearOfCutOut(engine::Ref<ui::Container> screen)
{
    const float cut = SystemInfoConfig::GetBangSize();
    for (int i = 0; i < screen->CountChildren(); i++) {
        const auto group = screen->GetChild(i).As<ui::Group>();
        // A group inside another one moves along with it and would otherwise be moved twice.
        if (!group || group->GetGroup()) continue;
        ui::Flow flow = group->GetFlow();
        flow.padding[0] += cut;
        flow.padding[2] += cut;
        group->SetFlow(flow);
    }
}
