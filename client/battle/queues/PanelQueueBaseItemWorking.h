#pragma once

#include "client/battle/queues/PanelQueueBaseItem.h"
#include "toolkit/widgets/ProgressBar.h"

// The entry in work, with its progress. Also the empty place when nothing is.
class PanelQueueBaseItemWorking : public PanelQueueBaseItem {
public:
    Ref<ui::Text> TimeText;
    Ref<ui::ProgressBar> ProgressBarImage;

    void SetData(const QueueItemData& data, Ref<QueueBase> parent);
    // The bar empties while the work goes on.
    void ShowProgress(float passTime);

private:
    int32_t _shownLeft = -1; // seconds
};
