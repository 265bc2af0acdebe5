/*
 * Declares a single tickable choice, which keeps no record of its own beyond its id and whom to
 * tell.
 */
#pragma once

#include "client/officers/PanelOfficerSelectCondition.h"

// One condition that can be ticked.
class PanelOfficerSelectConditionItem : public SkeinPanel {
public:
    Ref<ui::Text> Context;
    void OnItemClick(ui::Event& event);

    void SetData(OfficerSelectConditionType type, int32_t id, const std::string& name, bool isSelected,
                 std::function<void(int32_t id, bool active)> callBack);
    void SetIsGrayed(bool active) { SetPage("IsGrayed", active); }

private:
    int32_t _id = 0;
    // Has to be set through SetData before a click, since calling an empty function throws.
    std::function<void(int32_t, bool)> _callBack;
};
