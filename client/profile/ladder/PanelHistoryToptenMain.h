#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/List.h"

// The first ten of each past season of the ladder.
class PanelHistoryToptenMain : public SkeinPanel {
public:
    Ref<ui::List> GTabList, GItemList;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void RequestData(int32_t season);
    void CreateItem(const std::vector<Shared<SeasonAchievementKing>>& ranked);

    std::vector<Shared<SeasonAchievementKing>> _seasonAchievementKings; // one a season
};
