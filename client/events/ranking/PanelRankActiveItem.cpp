/*
 * Fills one row of an activity's ranking: place, player, score and the goods that the place earns.
 * SetData keeps its three inputs, and UpdateView draws from them and the config tables. RewardsOf
 * is static and needs no row, so a caller can ask what a place earns without showing one.
 */
#include "client/events/ranking/PanelRankActiveItem.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/events/ranking/PanelRankActiveRewardItem.h"
#include "client/profile/ladder/RankRewardItem.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/activity.h"
#include "config/tables/goods.h"

PANEL(PanelRankActiveItem,
      nodes(GRankText, GRoleNameText, GGangNameText, Score, GIconLoader, GAmoutIconLoader, Rewards), clicks(),
      controllers(rank, onRanking));

void PanelRankActiveItem::SetData(int32_t activityId, const RoleRankListBean& role, Prize ownPrize)
{
    _activityId = activityId;
    _data = role;
    _prize = ownPrize;
    SkeinPanel::SetData();
}

std::vector<config::GoodsCount> PanelRankActiveItem::RewardsOf(int32_t activityId, int32_t rank)
{
    // Two lookups: the activity's row gives a rewardId, and its tiers are searched for the rank.
    // An unknown activity, a rank below 1 or a rank in no tier gives an empty list.
    const ActivityRanking* ranking = Config<TActivityRanking>().Get(activityId);
    if (!ranking || rank < 1) return {};
    const auto tiers = RankRewardItem::Load(ranking->rewardId);
    const RankRewardItem* tier = RankRewardItem::Find(tiers, rank);
    return tier ? tier->_rewards : std::vector<config::GoodsCount>();
}

void PanelRankActiveItem::UpdateView()
{
    const bool isOwn = _data.roleId == Session::RoleId();
    constexpr int32_t MostDigits = 999, Far = 99; // nobody looks for himself so far behind
    ShowPlace(_data.rank, GRankText);
    // Comes after ShowPlace so that this text wins: rank 1000 reads "999+", while 999 keeps what
    // ShowPlace made of it.
    if (_data.rank > MostDigits) GRankText->SetText("999+");
    SetPage("onRanking", isOwn && _data.rank <= Far);
    SkeinTools::LoadCharacterIcon(GIconLoader, _data.head(), _data.headFrame);
    GRoleNameText->SetText(_data.roleName());
    GGangNameText->SetText(_data.gangName());
    ShowScore();
    SkeinTools::SetGListData<PanelRankActiveRewardItem>(
        Rewards, RewardsOf(_activityId, _data.rank), [&](auto& icon, const config::GoodsCount& reward, int32_t) {
            // _prize tells of the player's own row alone, so the rewards of others stay on the
            // Ahead page.
            icon.SetData(reward.goodsId, reward.count, static_cast<int32_t>(isOwn ? _prize : Prize::Ahead));
        });
}

void PanelRankActiveItem::ShowScore()
{
    enum { Picture = 1, OfGoods = 2 }; // showType
    const ActivityRanking* row = Config<TActivityRanking>().Get(_activityId);
    std::string icon = row && row->showType == Picture ? row->showObject() : "";
    // showObject has two readings: the picture itself for showType 1, a goods id written as text
    // for 2. Text that is no number becomes id 0, and without goods the icon stays empty.
    if (row && row->showType == OfGoods)
        if (const Goods* goods = GoodsManager::GetGoods(config::ReadInt(row->showObject()).value_or(0)))
            icon = goods->icon();
    ShowIcon(GAmoutIconLoader, icon);
    Score->SetText(std::to_string(_data.battlescore));
}
