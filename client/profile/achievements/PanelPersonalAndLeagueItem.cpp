/*
 * Shows one achievement: its medal and title, a cup for each step, the rewards and the progress
 * towards the current step. UpdateView looks all of this up from the ids in the state and falls
 * back to blanks and zeros where a table has no row. StateOf also serves callers without an item,
 * as it is static and needs just the state.
 */
#include "client/profile/achievements/PanelPersonalAndLeagueItem.h"

#include "client/core/ConfigSets.h"
#include "client/profile/achievements/PanelAchievementsMain.h"
#include "client/ui/panels/ShowIcon.h"
#include "config/tables/army.h"
#include "config/tables/role.h"

PANEL(PanelPersonalAndLeagueItem,
      nodes(GIconLoader, GProgressList, GStepTitleText, GStepNumText, GDescText, GDesignationText,
            GAchievementPointsText, GDiamondText, GProgress),
      clicks(OnClaimClick), controllers(ClaimBtn_State, Rewards));

static const LobbyAchievementSteps* StepOf(const AchievementState& state)
{
    return Config<TLobbyAchievementSteps>().Get(state.achievementId, state.step);
}

std::optional<PanelPersonalAndLeagueItem::ClaimState> PanelPersonalAndLeagueItem::StateOf(const AchievementState& state)
{
    // Checked before the table, so a finished achievement has its state even if its step is
    // unknown.
    if (state.isFinished) return Finished;
    const LobbyAchievementSteps* step = StepOf(state);
    if (!step) return {};
    // Reaching the target is enough: with a target of 10, progress 10 is Claimable and 9 is
    // InProgress.
    return state.progress >= PanelAchievementsMain::GetTargetNum(*step) ? Claimable : InProgress;
}

void PanelPersonalAndLeagueItem::SetData(const Shared<AchievementState>& state, std::function<void()> claim)
{
    _state = state;
    _claim = std::move(claim);
    SkeinPanel::SetData();
}

void PanelPersonalAndLeagueItem::UpdateView()
{
    const auto* achievement = Config<TLobbyAchievement>().Get(_state->achievementId);
    // Each lookup needs the one before it, so a missing achievement leaves medal and title empty
    // as well.
    const auto* medal = achievement ? Config<TLobbyAchievementMetal>().Get(achievement->awardMetalId) : nullptr;
    const auto* title = medal ? Config<TArmyDesignation>().Get(medal->designationId) : nullptr;
    const int32_t steps = achievement ? achievement->maxSteps : 0;
    ShowIcon(GIconLoader, medal ? medal->icon() : "");
    GStepTitleText->SetText(achievement ? achievement->name() : "");
    GStepNumText->Fill({_state->step, steps});
    GDesignationText->SetText(title ? title->name() : "");

    GProgressList->ReturnItems();
    // Steps count from 1, and those before the current one are filled: at step 3 of 5, cups 1 and
    // 2. A finished achievement fills them all, its last step included.
    for (int32_t i = 1; i <= steps; i++)
        GProgressList->AddItem()->GetController("Cup_State")->SetSelectedIndex(i < _state->step || _state->isFinished);

    const LobbyAchievementSteps* step = StepOf(*_state);
    GDescText->SetText(step ? step->description() : "");
    ShowRewards(step);
    // A step that no table knows is shown as InProgress.
    SetPage("ClaimBtn_State", StateOf(*_state).value_or(InProgress));
    // Without a step the maximum is 1, which keeps the bar's range from being empty.
    GProgress->SetMax(step ? PanelAchievementsMain::GetTargetNum(*step) : 1);
    GProgress->SetValue(_state->progress);
}

void PanelPersonalAndLeagueItem::ShowRewards(const LobbyAchievementSteps* step)
{
    enum { None, Points, Diamonds }; // and both
    const int32_t points = step ? step->awardAchievementPoints : 0, diamonds = step ? step->awardDiamonds : 0;
    // The two values add up to the page: 0 for no reward, 1 for points, 2 for diamonds, 3 for
    // both.
    SetPage("Rewards", (points > 0 ? Points : None) + (diamonds > 0 ? Diamonds : None));
    GAchievementPointsText->SetText(std::to_string(points));
    GDiamondText->SetText(std::to_string(diamonds));
}

void PanelPersonalAndLeagueItem::OnClaimClick(ui::Event&)
{
    // Needs the function given to SetData, since calling an empty std::function throws. What
    // claiming does is up to whoever passed it.
    _claim();
}
