#include "client/battle/hud/commands/PanelCommandsQueueItem.h"

#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/skill.h"

#include <algorithm>
#include <cmath>
#include <tuple>

PANEL(PanelCommandsQueueItem, nodes(GIconLoader), clicks(OnDelClick, OnOpenShopMain), controllers(state, delState));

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
    SetPage("delState", 0);
}

// Whether the order was given together with the last of these. Each unit has a place of its own there, the farther from
// the others the more they are, and some are farther on their way. Those who can't hurt the target only go there. When
// in doubt, it was.
static bool IsLastOf(const PanelCommands::Orders& orders, const ExecuteListBean& order)
{
    const float side = 50 * std::sqrt(static_cast<float>(Selector::Instance()->Selections().size()));
    const auto difference = [&](const Shared<ExecuteListBean>& other) {
        const float x = other->despos.x - order.despos.x, y = other->despos.y - order.despos.y;
        const bool isAimed = other->targetId != MapObjId() && order.targetId != MapObjId();
        return std::tuple(other->eventType != order.eventType, isAimed && other->targetId != order.targetId,
                          std::max(std::hypot(x, y), side));
    };
    const auto same = std::ranges::min_element(orders.rbegin(), orders.rend(), {}, difference);
    return same == orders.rbegin() && (*same)->eventType == order.eventType;
}

// Those that were left out of this order keep what they have. Whoever taps twice means it once: the second tap would
// take back the order before.
void PanelCommandsQueueItem::OnDelClick(ui::Event&)
{
    if (!_toRead.IsOver()) return;
    _toRead.Begin();
    const PanelCommands::Orders& shown = PanelCommands::GetCurExecuteList();
    for (const PickInfo& unit : Selector::Instance()->Selections()) {
        const auto* orders = OrderQueues::Instance()->GetExecuteQueue(unit._id);
        if (orders && orders->size() > 1 && IsLastOf(shown, *orders->back()))
            OrderQueues::OnRemoveExecuteListReq(unit._id);
    }
}

void PanelCommandsQueueItem::OnOpenShopMain(ui::Event&)
{
    UIManager::Instance()->ShowPayStore(ValuePacks);
}
