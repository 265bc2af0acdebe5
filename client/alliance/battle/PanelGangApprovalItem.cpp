#include "client/alliance/battle/PanelGangApprovalItem.h"

#include "client/session/player/PlayerManager.h"

#include <cmath>

PANEL(PanelGangApprovalItem, nodes(Name, BattleLevel, Rank, Distance, Head), clicks(OnItemBtYesClick, OnItemBtNoClick));

// From the player's capital, in the units that players read. Empty when one of the two places isn't known.
static std::string DistanceTo(const Vector2D& place)
{
    constexpr float Unit = 100;
    const auto capital = PlayerManager::Instance()->GetCapitalCityAttr();
    if (!capital || (place.x <= 0 && place.y <= 0)) return "";
    const float x = place.x / Unit - capital->pos.x / Unit, y = place.y / Unit - capital->pos.y / Unit;
    return std::to_string(std::lrint(std::hypot(x, y)));
}

void PanelGangApprovalItem::UpdateView()
{
    ApplicationRow::UpdateView();
    BattleLevel->SetText(std::to_string(_apply->roleLevel));
    ShowRank(_apply->battleLevel);
    Distance->SetText(DistanceTo(_apply->pos));
}
