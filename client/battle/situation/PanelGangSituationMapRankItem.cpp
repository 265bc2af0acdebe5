/*
 * Fills an alliance's row on the situation map: rank, name, score, flag, and a bar in the colour
 * of its land.
 */
#include "client/battle/situation/PanelGangSituationMapRankItem.h"

#include "client/core/ConfigSets.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/people/PanelGangFlag.h"
#include "config/tables/settings.h"

#include <algorithm>

PANEL(PanelGangSituationMapRankItem, nodes(GRankText, GGangNameText, GScoreText, GGangFlag, GGangProgress),
      controllers(isself));

void PanelGangSituationMapRankItem::SetData(int32_t rank, int32_t highestScore, Colour colour,
                                            const GangSituationMapBean& gang)
{
    constexpr float LeastShare = 0.01f; // so that its colour shows
    const float range = Config<TClientConfig>().Float("eScoreRange", 10000);
    // The configured range is the least full length of the bars, and a higher best score stretches
    // it. The 1 prevents a division by 0.
    const float scale = std::max({range, static_cast<float>(highestScore), 1.f});
    GRankText->SetText(std::to_string(rank));
    GGangNameText->SetText(gang.gangName());
    GScoreText->SetText(std::to_string(gang.score));
    SkeinManager::CreateGLoaderObject<PanelGangFlag>(GGangFlag)->SetData(gang.gangFlagBean);
    GGangProgress->SetColour(colour);
    // If the range is 10000 and the best score 25000, a score of 5000 fills 20 percent.
    GGangProgress->SetValue(100 * std::max(static_cast<float>(gang.score) / scale, LeastShare));
    const int64_t own = GameUtils::GangId();
    // The test for an own alliance keeps an id of 0 from matching.
    SetPage("isself", own > 0 && gang.gangId == own);
}
