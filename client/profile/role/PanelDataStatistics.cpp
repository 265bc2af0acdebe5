/*
 * Fills the panel with a role's totals over its battles and with the count of each mark. The
 * totals become rows made by PanelStatisticsTextItem, whereas the marks are written into children
 * that the evaluation list already has.
 */
#include "client/profile/role/PanelDataStatistics.h"

#include "client/core/time/UtilityTools.h"
#include "client/profile/role/PanelStatisticsTextItem.h"

PANEL(PanelDataStatistics, nodes(ShowDataList, EvaluationList), clicks(OnCloseClick));

void PanelDataStatistics::SetData(const DataInfoBean& data)
{
    PanelStatisticsTextItem::Fill(ShowDataList,
                                  {{"ROLE_INFO_GAME_TIME", UtilityTools::TimeParseToHmOrMs(data.gameTime)},
                                   {"ROLE_INFO_SCORE", std::to_string(data.score)},
                                   {"ROLE_INFO_KILL", std::to_string(data.killCount)},
                                   {"ROLE_INFO_WIN", std::to_string(data.winCount)},
                                   {"ROLE_INFO_JOIN_TIME", std::to_string(data.joinBattleCount)}});
    const int32_t marks = EvaluationList->CountChildren();
    for (int32_t i = 0; i < marks; i++) {
        // Marks are keyed from 1, and the highest goes to the first child: with 5 children the
        // keys read are 5, 1, 2, 3, 4. A mark without an entry shows 0.
        const int32_t* count = data.assessMap.Get(i == 0 ? marks : i);
        EvaluationList->GetChild(i)->SetText(std::to_string(count ? *count : 0));
    }
}
