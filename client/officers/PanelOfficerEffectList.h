#pragma once

#include "client/officers/PanelOfficerEffectItem.h"
#include "toolkit/widgets/List.h"

// What an officer does for one kind of unit, or of work.
class PanelOfficerEffectList : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText;
    Ref<ui::List> GItemList;

    void SetData(const std::string& name, int32_t id, int32_t level, int32_t nextLevel, int32_t maxLevel);
};
