#pragma once

#include "client/battle/queues/QueueItemData.h"
#include "client/names.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

class QueueBase;

// An entry of a queue: a tap asks what it costs to finish it at once.
class PanelQueueBaseItem : public Component, public ISkeinPanel {
public:
    Ref<ui::Text> GLevelText;
    Ref<ui::Loader> IconLoader;
    void OnCacheBtnClick(ui::Event& event);

    void SetData(const QueueItemData& data, Ref<QueueBase> parent);

protected:
    QueueItemData _data;

private:
    void OnClick(ui::Event& event);

    Ref<QueueBase> _parent;
};
