/*
 * Turns the raw columns of a battlefield's row into texts, a picture address and rank limits for
 * the cards and the info panel. Nothing is kept between calls. LevelsOf reads the limits, and
 * ShowLevels then draws them against the rank of the role in Session.
 */
#include "client/lobby/battles/BattleFacts.h"

#include "client/core/Session.h"
#include "client/ui/Utility.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/Lists.h"
#include "config/tables/battlefield.h"
#include "toolkit/design/Theme.h"
#include "toolkit/widgets/Label.h"

#include <algorithm>

std::string BattleFacts::Minutes(int32_t minutes)
{
    // 90 becomes 5400 seconds and reads 1H30M; zero or less means there is no time to show.
    return minutes > 0 ? Utility::SecondsToTimeLeftMinuteString(minutes * 60.) : "--";
}

std::string BattleFacts::Range(const Battlefield& battlefield)
{
    std::string range = battlefield.player();
    std::ranges::replace(range, ',', '-');
    return range;
}

std::string BattleFacts::Picture(const Battlefield& battlefield)
{
    const std::string icon = battlefield.icon();
    return SkeinManager::HasIcon(icon) ? SkeinManager::GetLocalUrl(SkeinManager::Icons, icon) : "ui://主界面/lobby_map";
}

BattleFacts::Levels BattleFacts::LevelsOf(const Battlefield& battlefield)
{
    constexpr int32_t NoLimit = 99;
    const std::vector<int32_t> levels = config::ReadInts(battlefield.level(), ',');
    // "5,20" gives 5 to 20, while "5" and "5,99" both give 5 and 0, which Has takes as no upper
    // limit.
    return {.lowest = levels.empty() ? 0 : levels[0],
            .highest = levels.size() > 1 && levels[1] != NoLimit ? levels[1] : 0};
}

void BattleFacts::ShowLevels(const Levels& levels, Ref<ui::Label> lowest, Ref<ui::Label> highest)
{
    const bool fits = levels.Has(Session::RoleData->rankLevel);
    const Colour colour = *ui::Theme::FindColour(fits ? "dim" : "danger");
    SkeinTools::SetRoleLevelData(lowest, levels.lowest);
    lowest->SetColour(colour);
    // Written on both paths, since a label used before may still show the limit of another
    // battlefield.
    highest->SetVisible(levels.highest > 0);
    if (levels.highest <= 0) return;
    SkeinTools::SetRoleLevelData(highest, levels.highest);
    highest->SetColour(colour);
}
