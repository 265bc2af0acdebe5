/*
 * Keeps the command buttons, the hint of a command that waits for a tap and the row of waiting
 * orders in step with the selection. Events from CommandManager, Selector and OrderQueues lead to
 * Reset, DrawState or UpdateQueueUI, which redraw from the managers' current state. Whether new
 * orders are to be queued is stored only in the page of the "isEditorCmd" controller. DrawEditor
 * may change that page and DrawCommands reads it through IsCmdGray, so DrawEditor has to run
 * first.
 */
#include "client/battle/hud/commands/PanelCommands.h"

#include "client/battle/hud/commands/PanelCommandsItem.h"
#include "client/battle/hud/commands/PanelCommandsQueueItem.h"
#include "client/battle/objects/ActorKind.h"
#include "client/battle/objects/OrderQueues.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/skill.h"

#include <fmt/format.h>

#include <algorithm>

PANEL(PanelCommands, nodes(ItemList, Lbltip, Lbldetail, Editor, Queue1, Queue2, Queue3, Queue4, Queue5, Queue6, Queue7),
      clicks(OnEditorClick, OnCancelClick), controllers(state, isEditorCmd));

// The values are page indexes of the "state" controller, so their order has to match its pages.
enum StatePage { Nothing, Commands, Cancel };
enum EditorPage { Off, On, NotAvailable };

Ref<PanelCommands> PanelCommands::_instance;

void PanelCommands::OnCreate()
{
    _instance = this;
}

void PanelCommands::Start()
{
    CommandManager::Instance()->OnCommandsChange.Add(this, &PanelCommands::Reset);
    CommandManager::Instance()->OnWaitingForTap.Add(this, &PanelCommands::DrawState);
    Selector::Instance()->OnSelectionChange.Add(this, &PanelCommands::OnSelChange);
    OrderQueues::Instance()->OnMaxQueueNumChange.Add(this, &PanelCommands::UpdateQueueUI);
    OrderQueues::Instance()->OnExecuteQueueChange.Add(this, &PanelCommands::OnExecuteQueueChange);
    // The slots must exist before UpdateQueueUI draws them, and their order counts: the first in
    // _slots shows the order at place 1.
    for (const auto& slot : {Queue1, Queue2, Queue3, Queue4, Queue5, Queue6, Queue7})
        _slots.push_back(SkeinManager::AddComponentScript<PanelCommandsQueueItem>(slot));
    SetStart();
    UpdateQueueUI();
    Reset();
}

void PanelCommands::Reset()
{
    const CommandManager& manager = *CommandManager::Instance();
    std::vector<const CommandType*> offered;
    std::ranges::copy_if(manager.Offered(), std::back_inserter(offered),
                         [&](const CommandType* command) { return manager.Commands().contains(command->id); });
    // The buttons are taken from the pool again only when the list differs; otherwise the redraws
    // below are enough. _buttons and _commands are filled together, as DrawCommands pairs them by
    // index.
    if (offered != _commands) {
        _commands = std::move(offered);
        _buttons.clear();
        ItemList->ReturnItems();
        for (const CommandType* command : _commands) {
            _buttons.push_back(SkeinManager::GListAddItemFromPool<PanelCommandsItem>(ItemList));
            _buttons.back()->Panel->SetName(std::to_string(command->id)); // for the tutorial
        }
        Arrange();
    }
    DrawState();
    DrawEditor();
    DrawCommands();
}

// In twos, from the corner where the thumb is: whichever troops are selected, "Move" and "Attack" stand in one place.
// What those two lines don't hold stands above them.
void PanelCommands::Arrange()
{
    if (_buttons.empty()) return;
    const Vector2 step = _buttons.front()->Panel->GetSize() + ItemList->GetFlow().gap;
    // The last column needs no gap behind it, so one gap is added to the width: 320 wide with
    // buttons of 100 and gaps of 10 gives 330 / 110 = 3 columns.
    const int columns = std::max(ToInt((Panel->GetWidth() + ItemList->GetFlow().gap.x) / step.x), 1);
    for (int place = 0; const auto& button : _buttons) {
        // With 3 columns, places 0 to 5 fill the two lines nearest the corner in pairs: 0 is (0,
        // 0), 1 is (0, 1), 2 is (1, 0). Place 6 has above = 0 and starts the third line at (0, 2);
        // from there one line is filled after another.
        const int above = place - 2 * columns;
        const Vector2 cell = above < 0 ? Vector2(place / 2, place % 2) : Vector2(above % columns, 2 + above / columns);
        ui::Placing placing = button->Panel->GetPlacing();
        placing.across = placing.down = ui::Placing::Anchor::End;
        placing.offset = cell * step;
        button->Panel->SetPlacing(placing);
        place++;
    }
}

void PanelCommands::DrawState()
{
    const auto& hint = CommandManager::Instance()->WaitingForTap();
    if (hint) {
        Lbltip->SetText(hint->tip);
        Lbldetail->SetText(hint->detail);
    }
    SetPage("state", hint ? Cancel : _commands.empty() ? Nothing : Commands);
}

void PanelCommands::OnCancelClick(ui::Event&)
{
    CommandManager::Instance()->StopCurrentCommand();
}

bool PanelCommands::IsSettingQueue() const
{
    return Panel->GetController("isEditorCmd")->GetSelectedIndex() == On;
}

bool PanelCommands::CanAddToQueue() const
{
    return IsSettingQueue() && !GetCurExecuteList().empty();
}

void PanelCommands::OnEditorClick(ui::Event&)
{
    // A click on a NotAvailable editor turns it On for a moment; DrawEditor, called by
    // UpdateQueueUI, puts it back if orders still can't be queued.
    SetPage("isEditorCmd", IsSettingQueue() ? Off : On);
    UpdateQueueUI();
}

void PanelCommands::OnSelChange()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    if ((!active || active->_id == MapObjId()) && IsSettingQueue()) SetPage("isEditorCmd", Off);
    UpdateQueueUI();
}

void PanelCommands::UpdateQueueUI()
{
    DrawQueue();
    DrawEditor();
    DrawCommands();
}

const PanelCommands::Orders& PanelCommands::GetCurExecuteList()
{
    // A reference is returned, so the empty list has to outlive the call.
    static const Orders none;
    for (const PickInfo& pick : Selector::Instance()->Selections())
        if (const Orders* orders = OrderQueues::Instance()->GetExecuteQueue(pick._id)) return *orders;
    return none;
}

// The running order has no slot.
void PanelCommands::DrawQueue()
{
    const Orders& orders = GetCurExecuteList();
    const auto count = static_cast<int32_t>(orders.size());
    // With 3 orders and a limit of 5 the text is 2/5: slots 1 and 2 are filled, the second with
    // the cross, 3 to 5 are free, 6 and 7 locked.
    Editor->SetText(fmt::format("{}/{}", std::max(count - 1, 0), OrderQueues::Instance()->MaxQueueNum()));
    for (int32_t place = 1; const Ref<PanelCommandsQueueItem>& slot : _slots) {
        if (place < count)
            slot->SetData(orders[place]->eventType, place == count - 1);
        else
            slot->SetData(place <= OrderQueues::Instance()->MaxQueueNum());
        place++;
    }
}

void PanelCommands::DrawEditor()
{
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const Ref<ui::Controller> editor = Panel->GetController("isEditorCmd");
    // The ground, and what is only planned there, takes no orders.
    if (!active || !active->IsObject()) return editor->SetSelectedIndex(NotAvailable);
    const Orders* orders = OrderQueues::Instance()->GetExecuteQueue(active->_id);
    // An On chosen by the player survives redraws, since only a NotAvailable page goes back to
    // Off.
    if (ActorKind::IsBuildingTp(active->_armyType) || !orders || !CommandId::IsQueueable(orders->back()->eventType))
        editor->SetSelectedIndex(NotAvailable);
    else if (editor->GetSelectedIndex() == NotAvailable)
        editor->SetSelectedIndex(Off);
}

void PanelCommands::DrawCommands()
{
    for (size_t i = 0; i < _buttons.size(); i++)
        _buttons[i]->SetData(*_commands[i], IsCmdGray(_commands[i]->id), true);
}

bool PanelCommands::IsCmdGray(int32_t command) const
{
    // Only queueing makes a command gray: either it can't wait in a queue, or the active unit's
    // last order lets nothing follow it.
    if (!IsSettingQueue()) return false;
    const PickInfo* active = Selector::Instance()->ActiveSelection();
    const Orders* orders = active ? OrderQueues::Instance()->GetExecuteQueue(active->_id) : nullptr;
    return !CommandId::IsQueueable(command) || (orders && CommandId::EndsQueue(orders->back()->eventType));
}
