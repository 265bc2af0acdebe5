#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/client/order_queue.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <vector>

class PanelCommandsItem;
class PanelCommandsQueueItem;
namespace qv {
struct CommandType;
}

// What the selection can do: a button for each command. While a command waits for a tap, how to go on instead. Above
// them the orders that wait behind the unit's running one, and the switch that adds to them.
class PanelCommands : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Text> Lbltip;
    Ref<ui::Text> Lbldetail;
    Ref<ui::Button> Editor;
    Ref<ui::Container> Queue1, Queue2, Queue3, Queue4, Queue5, Queue6, Queue7;
    void OnEditorClick(ui::Event& event);
    void OnCancelClick(ui::Event& event);

    // None outside a battle.
    static Ref<PanelCommands> Instance() { return _instance; }

    // New orders are to wait behind those that the unit has.
    bool IsSettingQueue() const;
    bool CanAddToQueue() const;
    // The orders of the selection have changed.
    void UpdateQueueUI();

protected:
    void OnCreate() override;
    void Start() override;

private:
    using Orders = std::vector<Shared<ExecuteListBean>>;
    // Of the first selected unit that has any.
    static const Orders& GetCurExecuteList();
    bool IsCmdGray(int32_t command) const;
    void Reset();
    void Arrange();
    void DrawState();
    void OnSelChange();
    void OnExecuteQueueChange(const MapObjId&) { UpdateQueueUI(); }
    void DrawQueue();
    void DrawEditor();
    void DrawCommands();

    static Ref<PanelCommands> _instance;
    std::vector<const CommandType*> _commands;
    std::vector<Ref<PanelCommandsItem>> _buttons;
    std::vector<Ref<PanelCommandsQueueItem>> _slots;
};
