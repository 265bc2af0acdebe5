/*
 * Puts a sign with its centre on a point of the map and picks its page by the losses there.
 * SetData stores both values before it calls the base, because UpdateView reads them.
 */
#include "client/chat/replays/PanelAreaBattleSign.h"

#include "client/core/ConfigSets.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"

PANEL(PanelAreaBattleSign, nodes(), clicks(), controllers(battleLevel));

void PanelAreaBattleSign::SetData(int64_t lost, Vector2 at)
{
    _dead = lost;
    _place = at;
    SkeinPanel::SetData();
}

// The first of up to four ranges "above|up to" that the losses lie in.
static std::optional<int32_t> LevelOf(int64_t dead)
{
    const std::string config = Config<TClientConfig>().Text("eBattleFlagConfig", "");
    int32_t level = 0;
    for (const std::string& range : config::Split(config, ',')) {
        const std::vector<std::string> ends = config::Split(range, '|');
        const auto above = config::ReadInt(ends[0]), to = ends.size() > 1 ? config::ReadInt(ends[1]) : std::nullopt;
        // With "0|100,100|500", 100 losses give level 0 and 101 give level 1. An unreadable range
        // is skipped but still uses up its level.
        if (above && to && dead > *above && dead <= *to) return level;
        if (++level > 3) break;
    }
    return {};
}

void PanelAreaBattleSign::UpdateView()
{
    // Losses outside the ranges leave the page as it is.
    if (const auto level = LevelOf(_dead)) SetPage("battleLevel", *level);
    Panel->SetPlace(_place - Panel->GetSize() / 2.f);
}
