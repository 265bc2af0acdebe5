#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// A past season with its medal, the player's rank and score.
class PanelTiantiAchievementItem : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;
    Ref<ui::Text> GTitleText, GSessionNumText, GDescText, GRankText, GScoreText;

    void SetData(const SeasonAchievement& info);

protected:
    void UpdateView() override;

private:
    SeasonAchievement _info;
};
