/*
 * Puts a building's commands on a list of buttons and keeps the map's selection on that building.
 * Show and ShowConstruct select first, then hand their commands to Fill, which rebuilds the
 * buttons only when the commands differ from _shown.
 */
#include "client/battle/affairs/AffairsCommands.h"

#include "client/battle/hud/commands/PanelCommandsItem.h"
#include "client/battle/select/CommandId.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/Selector.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/skill.h"

#include <algorithm>

void AffairsCommands::Select(const PickInfo& building)
{
    _building = building;
    const PickInfo* selected = Selector::Instance()->ActiveSelection();
    // The state counts too: the same building in another state is turned to again.
    if (!selected || selected->_id != building._id || selected->_state != building._state)
        Selector::Instance()->TurnTo(building);
}

void AffairsCommands::Show(const Ref<ui::List>& buttons, const PickInfo& building)
{
    Select(building);
    Fill(buttons, CommandManager::Instance()->GetInternalAffairsCommandsSorted(building)._commands, true);
}

void AffairsCommands::ShowConstruct(const Ref<ui::List>& buttons, const PickInfo& centre)
{
    Select(centre);
    const CommandType* construct = Config<TCommandType>().Get(CommandId::Construct);
    Fill(buttons, construct ? Commands{construct} : Commands(), false);
}

// What is pressed just now stays.
void AffairsCommands::Fill(const Ref<ui::List>& buttons, const Commands& commands, bool canShowNumber)
{
    // Rows are compared by address. Two buildings with equal commands share the buttons, which
    // works because the callback reads _building when it runs and so finds the building passed
    // last.
    if (_shown == commands) return;
    _shown = commands;
    buttons->ReturnItems();
    for (const CommandType* command : commands) {
        // _shown keeps the commands skipped here as well, and AreForSale reads _shown.
        if (!CommandManager::Instance()->Commands().contains(command->id)) continue;
        const auto button = SkeinManager::GListAddItemFromPool<PanelCommandsItem>(buttons);
        button->Panel->SetName(std::to_string(command->id)); // for the tutorial
        button->SetData(*command, false, canShowNumber, [this] { Select(_building); });
    }
}

bool AffairsCommands::AreForSale() const
{
    return std::ranges::any_of(_shown, [](const CommandType* command) {
        return command->id == CommandId::UpgradeBuilding || command->id == CommandId::Construct;
    });
}
