#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/List.h"

// The hall of fame: who was first in each season of the ladder, the latest first.
class PanelHistoryTiantiRankMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;

protected:
    void Start() override;
    void UpdateView() override;

private:
    std::vector<Shared<SeasonAchievementKing>> _seasonAchievementKings;
};
