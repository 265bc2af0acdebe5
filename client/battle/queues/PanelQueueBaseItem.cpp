/*
 * Shows one queue entry and passes taps on it to the queue that owns it, with the entry as it was
 * when last set.
 */
#include "client/battle/queues/PanelQueueBaseItem.h"

#include "client/battle/queues/QueueBase.h"
#include "client/ui/panels/ShowIcon.h"

PANEL(PanelQueueBaseItem, nodes(GLevelText, IconLoader), clicks(OnCacheBtnClick),
      controllers(Contro_state, SkinMirage_Show));

void PanelQueueBaseItem::SetData(const QueueItemData& data, Ref<QueueBase> parent)
{
    _data = data;
    _parent = parent;
    Panel->onClick.Add(this, &PanelQueueBaseItem::OnClick);
    ShowIcon(IconLoader, data.iconName);
    // The bool picks the page: 0 or 1.
    Panel->GetController("SkinMirage_Show")->SetSelectedIndex(data.hasOtherSkin);
    Panel->GetController("Contro_state")->SetSelectedIndex(data.quickType == QuickType::ArmyAugment);
    GLevelText->SetText(std::to_string(data.level));
}

void PanelQueueBaseItem::OnClick(ui::Event&)
{
    if (_parent) _parent->OnItemClick(_data);
}

void PanelQueueBaseItem::OnCacheBtnClick(ui::Event& event)
{
    // Otherwise the tap could reach the panel as well and ask for a price besides cancelling.
    event.Stop();
    if (_parent) _parent->OnItemCancelBtnClick(_data);
}
