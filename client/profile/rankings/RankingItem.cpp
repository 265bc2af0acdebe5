/*
 * Turns a place and its trend into controller pages and text for the ranking rows.
 */
#include "client/profile/rankings/RankingItem.h"

#include "protocol/messages/lobby/ranklist.h"

void RankingItem::ShowPlace(int32_t place, const Ref<ui::Text>& text, const char* controller)
{
    constexpr int32_t Medals = 3;
    // Pages 0 to 2 are the medals, 3 the rest: place 2 gives 1, places 7 and 0 give 3.
    SetPage(controller, place >= 1 && place <= Medals ? place - 1 : Medals);
    text->SetText(place < 1 ? "--" : std::to_string(place));
}

void RankingItem::ShowChange(int32_t fluctuate)
{
    using Bean = RoleRankListBean;
    SetPage("rankChange", fluctuate == Bean::UP     ? "up"
                          : fluctuate == Bean::DOWN ? "down"
                          : fluctuate == Bean::NEW  ? "new"
                                                    : "same");
}
