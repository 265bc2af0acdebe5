/*
 * Builds the texts about a medal from config tables: the title it gives, and the steps of the
 * achievement that awards it.
 */
#include "client/profile/medals/Medals.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "config/tables/army.h"
#include "config/tables/role.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/RichText.h"

#include <algorithm>

std::string Medals::Effect(const LobbyAchievementMetal& medal)
{
    const auto* title = Config<TArmyDesignation>().Get(medal.designationId);
    if (!title) return Localization::Get("MEDAL_DETAIL_EFFECT_NONE");
    return ui::Format(Localization::Get("MEDAL_DETAIL_EFFECT"), {title->name()});
}

ui::Marked Medals::Conditions(const LobbyAchievementMetal& medal, const AchievementState* state)
{
    const auto& achievements = Config<TLobbyAchievement>()._data;
    // The link runs from achievement to medal, hence the search by awardMetalId. A medal that no
    // achievement awards has no conditions.
    const auto achievement = std::ranges::find(achievements, medal.id, &LobbyAchievement::awardMetalId);
    if (achievement == achievements.end()) return {};
    std::string lines;
    for (int32_t number = 1; number <= achievement->maxSteps; number++) {
        const auto* step = Config<TLobbyAchievementSteps>().Get(achievement->id, number);
        // A step number without a row is left out and the later ones still follow.
        if (!step) continue;
        if (!lines.empty()) lines += '\n';
        const std::string text = step->description();
        // The current step counts as not done. With four steps, an unfinished achievement at step
        // 3 shows 1 and 2 as done, 3 and 4 as not.
        if (state && !state->isFinished && number >= state->step)
            lines += Localization::Rich("MEDAL_DETAIL_CONDITION_NOT_DONE", {text}).text;
        else
            lines += ui::RichText::Escape(text) + (state ? Localization::Get("MEDAL_DETAIL_CONDITION_DONE") : "");
    }
    return {lines};
}
