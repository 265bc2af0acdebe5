#include "client/alliance/league/PanelTournamentFinalsRankItem.h"

#include "client/core/ResourceLoader.h"
#include "client/ui/PanelGangFlag.h"
#include "client/ui/SkeinManager.h"
#include "config/tables/battlefield_reward.h"

#include <algorithm>

PANEL(PanelTournamentFinalsRankItem, nodes(GRankText, GGangNameText, GCupText, GGangLoader), clicks(),
      controllers(rank, Cup_Type));

void PanelTournamentFinalsRankItem::SetData(const Shared<TournamentGangScoreRankInfo>& info, int32_t battleId)
{
    _info = info;
    _battleId = battleId;
    SkeinPanel::SetData();
}

// The higher the league, the better its cup: gold, silver, copper.
static int32_t CupOf(int32_t battleId)
{
    constexpr int32_t Highest = 3;
    const BattlefieldCup* row = ResourceLoader::GetConfig<TBattlefieldCup>().Get(battleId);
    return std::clamp(Highest - (row ? row->needGangMatchLevel : 1), 0, Highest);
}

void PanelTournamentFinalsRankItem::UpdateView()
{
    constexpr int32_t Medals = 3;
    const bool hasMedal = _info->rank >= 1 && _info->rank <= Medals;
    SetPage("rank", hasMedal ? _info->rank - 1 : Medals);
    GRankText->SetText(_info->rank < 1 ? "--" : std::to_string(_info->rank));
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangLoader))
        flag->SetData(_info->gangFlagBean);
    GGangNameText->SetText(_info->name());
    SetPage("Cup_Type", CupOf(_battleId));
    GCupText->SetText(std::to_string(_info->cupNum));
}
