#pragma once

#include "client/officers/PanelOfficerSelectCondition.h"

// A group of conditions: a title and its choices.
class PanelOfficerSelectConditionList : public SkeinPanel {
public:
    Ref<ui::Text> Title;
    Ref<ui::List> GConditionItemList;

    // Without `needLocked` the choice of locked officers is greyed.
    void SetData(OfficerSelectConditionType type, const std::set<int32_t>& selected, bool needLocked,
                 std::function<void(int32_t id, bool active)> conditionCallBack);

private:
    struct Choice {
        int32_t id;
        std::string name;
    };
    static std::vector<Choice> ChoicesOf(OfficerSelectConditionType type);
};
