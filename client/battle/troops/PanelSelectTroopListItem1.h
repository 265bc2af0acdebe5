#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_army.h"
#include "toolkit/widgets/Text.h"

#include <functional>

// A group of the player's armies. A tap selects them on the map, its arrow opens their list.
class PanelSelectTroopListItem1 : public SkeinPanel {
public:
    Ref<ui::Text> Name, Num;
    void OnItemClick(ui::Event& event) { Choose(event, false); }
    void OnItemArrowClick(ui::Event& event) { Choose(event, true); }

    void SetData(const ArmyGroup& group, std::function<void(bool isOpened)> chosen);

protected:
    void UpdateView() override;

private:
    void Choose(ui::Event& event, bool isOpened);

    ArmyGroup _armyGroup;
    std::function<void(bool)> _selectedCallback;
};
