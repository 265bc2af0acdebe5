/*
 * Fills a row for an alliance of the battlefield. SetData keeps the bean and its place in the
 * list, and UpdateView passes the common fields to GangRow before ShowWay adds distance and
 * direction.
 */
#include "client/alliance/join/PanelJoinGangPageBattlefieldItem.h"

#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/UIManager.h"

#include <cmath>
#include <numbers>

PANEL(PanelJoinGangPageBattlefieldItem,
      nodes(RankText, BadgeLoader, GangNameText, LeaderNameText, MemberText, ScoreText, RequirementText, GDistanceText,
            GArrowImage),
      clicks(), controllers(Contro_Rank, Contro_IsApply));

void PanelJoinGangPageBattlefieldItem::SetData(int32_t index, const Shared<LogicGangRecommendBean>& gang)
{
    _index = index;
    _lobbyGangRankInfo = gang;
    SkeinPanel::SetData();
}

void PanelJoinGangPageBattlefieldItem::UpdateView()
{
    const LogicGangRecommendBean& gang = *_lobbyGangRankInfo;
    // The rank shown is the place in the list, which the page has sorted: index 0 shows 1.
    ShowRank(_index + 1);
    Show({gang.gangId, gang.gangName(), gang.gangLeadername(), gang.memberNum, gang.memberLimit, gang.score,
          gang.gangFlagBean, gang.applyState, gang.applyStrategy, gang.condition});
    ShowWay();
}

void PanelJoinGangPageBattlefieldItem::ShowWay()
{
    const auto capital = PlayerManager::Instance()->GetCapitalCityAttr();
    const Vector2D& place = _lobbyGangRankInfo->pos;
    // A place of (0, 0) counts as unknown; one positive coordinate is enough. Without a capital
    // there is no way to show either.
    const bool isKnown = capital && (place.x > 0 || place.y > 0);
    GArrowImage->SetVisible(isKnown);
    if (!isKnown) return GDistanceText->SetText("");
    const auto from = UIManager::LogicPosToUIPos(capital->pos), to = UIManager::LogicPosToUIPos(place);
    // Measured between interface positions, not logic ones. With x 3 and y 4 the text is 5, and
    // the arrow turns by about 37 degrees; x goes first into atan2 so that the angle starts from
    // the y axis.
    const auto x = static_cast<float>(to.x - from.x), y = static_cast<float>(to.y - from.y);
    GDistanceText->SetText(std::to_string(std::lrint(std::hypot(x, y))));
    // The picture points north, and turns clockwise.
    GArrowImage->SetRotation(std::atan2(x, y) * 180 / std::numbers::pi_v<float>);
}
