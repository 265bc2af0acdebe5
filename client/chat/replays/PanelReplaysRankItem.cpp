/*
 * Fills one row of the ranking: SetData stores the values before it calls the base class, and
 * UpdateView writes them into the widgets.
 */
#include "client/chat/replays/PanelReplaysRankItem.h"

#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"

PANEL(PanelReplaysRankItem, nodes(GRankText, GGangNameText, GScoreText, BadgeLoader, GScoreBar));

void PanelReplaysRankItem::SetData(int32_t rankIndex, int32_t maxScoreRange, const Replay::Gang& gang, Colour ofGang)
{
    _rankIndex = rankIndex;
    _maxScoreRange = maxScoreRange;
    _rankData = gang;
    _colour = ofGang;
    SkeinPanel::SetData();
}

void PanelReplaysRankItem::UpdateView()
{
    GRankText->SetText(std::to_string(_rankIndex + 1));
    if (const auto flag = SkeinManager::CreateGLoaderObject<PanelGangFlag>(BadgeLoader))
        flag->SetData(_rankData->gangFlagBean);
    GGangNameText->SetText(_rankData->gangName());
    GScoreText->SetText(std::to_string(_rankData->score));
    GScoreBar->SetColour(_colour);
    // The bar takes a percentage: a score of 150 against a range of 200 gives 75. Starting with
    // 100.0 keeps the whole sum in floating point.
    GScoreBar->SetValue(100.0 * _rankData->score / _maxScoreRange);
}
