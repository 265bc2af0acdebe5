#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct LobbyAchievementSteps;
}

// An achievement with the step that the player is at, and what it brings.
class PanelPersonalAndLeagueItem : public SkeinPanel {
public:
    enum ClaimState { InProgress, Claimable, Finished };

    Ref<ui::Loader> GIconLoader;
    Ref<ui::List> GProgressList; // a cup a step
    Ref<ui::Text> GStepTitleText, GStepNumText, GDescText, GDesignationText, GAchievementPointsText, GDiamondText;
    Ref<ui::ProgressBar> GProgress;
    void OnClaimClick(ui::Event& event);

    void SetData(const Shared<AchievementState>& state, std::function<void()> claim);

    // None when no table knows its step.
    static std::optional<ClaimState> StateOf(const AchievementState& state);

protected:
    void UpdateView() override;

private:
    void ShowRewards(const LobbyAchievementSteps* step);

    Shared<AchievementState> _state;
    std::function<void()> _claim;
};
