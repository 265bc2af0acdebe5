/*
 * Draws one alliance of the final ranking. The battlefield id picks the kind of cup, while the
 * record gives the number of cups.
 */
#include "client/alliance/league/PanelTournamentFinalsRankItem.h"

#include "client/session/battlefield/LeagueCup.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelTournamentFinalsRankItem, nodes(GRankText, GGangNameText, GCupText, GGangLoader), clicks(),
      controllers(rank, Cup_Type));

void PanelTournamentFinalsRankItem::SetData(const Shared<TournamentGangScoreRankInfo>& info, int32_t battleId)
{
    _info = info;
    _battleId = battleId;
    SkeinPanel::SetData();
}

void PanelTournamentFinalsRankItem::UpdateView()
{
    constexpr int32_t Medals = 3;
    const bool hasMedal = _info->rank >= 1 && _info->rank <= Medals;
    // Ranks 1 to 3 take the pages 0 to 2, anything else page 3. A rank of 0 is thus kept off the
    // medals, and its text becomes "--".
    SetPage("rank", hasMedal ? _info->rank - 1 : Medals);
    GRankText->SetText(_info->rank < 1 ? "--" : std::to_string(_info->rank));
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangLoader))
        flag->SetData(_info->gangFlagBean);
    GGangNameText->SetText(_info->name());
    SetPage("Cup_Type", LeagueCup::PageOf(_battleId));
    GCupText->SetText(std::to_string(_info->cupNum));
}
