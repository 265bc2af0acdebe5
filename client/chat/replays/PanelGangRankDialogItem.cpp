/*
 * Fills one row of the alliance ranking from its record. The record must not be null, as
 * UpdateView reads it unchecked, and SetData stores it before calling the base for that reason.
 */
#include "client/chat/replays/PanelGangRankDialogItem.h"

#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelGangRankDialogItem,
      nodes(BadgeLoader, RankText, GangNameText, GLeaderNameText, GMemberText, GCityNumText, GScoreText), clicks(),
      controllers(rank));

void PanelGangRankDialogItem::SetData(const Shared<LogicGangRankInfo>& rankInfo)
{
    _rankInfo = rankInfo;
    SkeinPanel::SetData();
}

void PanelGangRankDialogItem::UpdateView()
{
    constexpr int32_t Medals = 3;
    const int32_t rank = _rankInfo->rank;
    // Ranks 1 to 3 take pages 0 to 2; others, 0 and negative ones included, share page 3.
    SetPage("rank", rank >= 1 && rank <= Medals ? rank - 1 : Medals);
    // Only a negative rank shows as dashes; 0 is written as a number.
    RankText->SetText(rank < 0 ? "--" : std::to_string(rank));
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(BadgeLoader))
        flag->SetData(_rankInfo->gangFlagBean);
    GangNameText->SetText(_rankInfo->name());
    GLeaderNameText->SetText(_rankInfo->leader());
    GMemberText->Fill({_rankInfo->battleNum, _rankInfo->battleMax});
    GCityNumText->SetText(std::to_string(_rankInfo->cityNum));
    GScoreText->SetText(std::to_string(_rankInfo->score));
}
