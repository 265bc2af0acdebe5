/*
 * Shows the entry in work and counts it down: SetData picks the page by the kind of queue, and
 * ShowProgress, called by the queue as time passes, redraws what is left.
 */
#include "client/battle/queues/PanelQueueBaseItemWorking.h"

#include "client/battle/queues/QueueBase.h"

#include <cmath>

PANEL(PanelQueueBaseItemWorking, nodes(GLevelText, IconLoader, TimeText, ProgressBarImage), clicks(OnCacheBtnClick),
      controllers(Contro_state, SkinMirage_Show, IsWorking));

static int WorkPage(const QueueItemData& data)
{
    // No cost time means no work, whatever the kind.
    if (data.costTime <= 0) return 0;
    switch (data.quickType) {
    case QuickType::ArmyAugment:
        return 1;
    case QuickType::ArmySupply:
        return 2;
    case QuickType::ArmyForm:
        return 3;
    default:
        return 4;
    }
}

void PanelQueueBaseItemWorking::SetData(const QueueItemData& data, Ref<QueueBase> parent)
{
    PanelQueueBaseItem::SetData(data, parent);
    Panel->GetController("IsWorking")->SetSelectedIndex(WorkPage(data));
}

void PanelQueueBaseItemWorking::ShowProgress(float passTime)
{
    const float left = std::max(0.f, _data.costTime - passTime);
    const int32_t seconds = ToInt(std::ceil(left));
    // With costTime 40 and passTime 10.4, 29.6 remain: the text shows 30, the bar 74. The text is
    // set only when the whole second changes.
    if (std::exchange(_shownLeft, seconds) != seconds) TimeText->SetText(QueueBase::GetDurationStr(seconds));
    ProgressBarImage->SetValue(_data.costTime > 0 ? 100 * left / _data.costTime : 0);
}
