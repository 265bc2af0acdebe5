/*
 * Shows one place of the order queue as filled, free or locked, and passes its clicks on to
 * OrderQueues or the shop.
 */
#include "client/battle/hud/commands/PanelCommandsQueueItem.h"

#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/skill.h"

PANEL(PanelCommandsQueueItem, nodes(GIconLoader), clicks(OnDelClick, OnOpenShopMain), controllers(state, delState));

// Page indexes of the "state" controller, so the order matters.
enum SlotPage { Free, Filled, Locked };

static constexpr int32_t ValuePacks = 1; // a tab of the shop

void PanelCommandsQueueItem::SetData(int32_t command, bool isLast)
{
    const CommandType* type = Config<TCommandType>().Get(command);
    GIconLoader->SetUrl(type ? SkeinManager::GetLocalUrl(SkeinManager::Icons, type->icon()) : "");
    SetPage("state", Filled);
    SetPage("delState", isLast);
}

void PanelCommandsQueueItem::SetData(bool isFree)
{
    SetPage("state", isFree ? Free : Locked);
    // The slots are reused, so the cross of an earlier last order must be taken away.
    SetPage("delState", 0);
}

void PanelCommandsQueueItem::OnDelClick(ui::Event&)
{
    // The request names only the unit and no place.
    for (const PickInfo& unit : Selector::Instance()->Selections())
        OrderQueues::OnRemoveExecuteListReq(unit._id);
}

void PanelCommandsQueueItem::OnOpenShopMain(ui::Event&)
{
    UIManager::Instance()->ShowPayStore(ValuePacks);
}
