/*
 * Shows engineers with the length of their queue and the place of this work in it.
 */
#include "client/battle/construction/PanelFacilityBuildChooseItem.h"

#include "client/battle/construction/EngineersQueue.h"
#include "protocol/messages/common/kinds.h"

PANEL(PanelFacilityBuildChooseItem,
      nodes(GNameText, GLevelText, GIconLoader, GDistanceText, GArrLoader, GCurQueueCountText, GMaxQueueCountText,
            GSortIndex),
      controllers(State, SkinMirage_Show, queueCMD_show, cmd_state, queue_isFull));

// Only stores the values; UpdateView must run afterwards for them to be seen.
void PanelFacilityBuildChooseItem::SetQueue(size_t count, int32_t place, int32_t type)
{
    _queueCount = static_cast<int32_t>(count);
    _place = place;
    _type = type;
}

void PanelFacilityBuildChooseItem::UpdateView()
{
    ArmyPickerItem::UpdateView();
    const int32_t most = EngineersQueue::Limit();
    GCurQueueCountText->SetText(std::to_string(_queueCount));
    GMaxQueueCountText->SetText(std::to_string(most));
    GSortIndex->SetText(std::to_string(_place));
    SetPage("State", Army().workState);
    // A queue at its limit counts as full: 5 of 5 is, 4 of 5 is not.
    SetPage("queue_isFull", _queueCount >= most);
    // Places start at 1, so 0 hides the mark for work that isn't queued.
    SetPage("queueCMD_show", _place > 0);
    const bool isUpgrade = _type == FacilityWorkType::Upgrade || _type == FacilityWorkType::ContinueUpgrad;
    // A continued upgrade looks like an upgrade; whatever is neither that nor a repair shows as
    // "build".
    SetPage("cmd_state", _type == FacilityWorkType::Repair ? "repair" : isUpgrade ? "upgrade" : "build");
}
