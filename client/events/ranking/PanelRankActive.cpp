/*
 * Shows the ranking of an activity, the player's own place and the button for the reward. SetData
 * draws what is known and asks for the ranking; the reply is kept whole in _data and drawn again.
 * The ranking is also asked for when the mission time ends and after a claim, so the places and
 * the claimed state come from the server and aren't worked out here. Until the first reply _data
 * is null, and the drawing has to allow for that.
 */
#include "client/events/ranking/PanelRankActive.h"

#include "client/core/time/ServerClock.h"
#include "client/events/ranking/PanelRankActiveItem.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>

PANEL(PanelRankActive, nodes(Title, TimeLabel, RewardTimeLabel, DesBtn, ItemList, MyItem), clicks(OnGetRewardClick),
      controllers(claimBTN_state, myRanking_state, noContent));

void PanelRankActive::SetData(Shared<DeadlineActiveInfo> info)
{
    // Another activity drops the old ranking, which would otherwise stand under the new title
    // until the reply. The same activity keeps its list and its scroll position while it is
    // refreshed.
    if (info && _info && info->activityId != _info->activityId) {
        _data = nullptr;
        ItemList->ScrollTo(0);
    }
    ActivityPage::SetData(std::move(info));
    if (_info) Request();
}

void PanelRankActive::Start()
{
    // Made before SetStart, since ShowList needs it as soon as there is data to draw.
    _myItem = SkeinManager::AddComponentScript<PanelRankActiveItem>(MyItem);
    SetStart();
}

void PanelRankActive::Request()
{
    AskToShow<ActivityRanklistReq, ActivityRoleRanklistRep>(this, {.activityId = _info->activityId},
                                                            [this](const auto& reply) {
                                                                _data = Share(reply);
                                                                TryUpdateView();
                                                            });
}

void PanelRankActive::UpdateView()
{
    Title->Fill({_info->GetTitle()});
    DesBtn->SetTooltip(_info->GetContent());
    const int64_t now = ServerClock::Now();
    // The activity gives seconds and the countdown takes a point in milliseconds: 90 seconds left
    // become now + 90000.
    Countdown::Show(TimeLabel, now + _info->GetGetRewardEndLeftTime() * 1000, {}, Countdown::WithoutZeros);
    // The countdown below gets one second more than is left, 31 for 30, so that its request goes
    // out after the mission's end and not right on it.
    const bool isGoing = _info->GetIsInMissionTime();
    // When it ends the places are final.
    if (isGoing)
        Countdown::Show(
            RewardTimeLabel, now + (_info->GetMissionEndLeftTime() + 1) * 1000, [this] { Request(); },
            Countdown::WithoutZeros);
    // Without data the button already says "ready" once the mission is over; OnGetRewardClick
    // ignores taps until the reply is there.
    SetPage("claimBTN_state", isGoing ? "going" : _data && _data->isGetReward ? "done" : "ready");
    _data ? ShowList() : SetPage("noContent", "unknown");
}

void PanelRankActive::ShowList()
{
    _ranking.clear();
    for (const auto& [place, role] : _data->roleRankListMap)
        _ranking.push_back(role);
    // The order comes from each role's rank and doesn't depend on the map's keys.
    std::ranges::stable_sort(_ranking, {}, [](const auto& role) { return role->rank; });
    SetPage("noContent", _ranking.empty() ? "none" : "some");
    // A position of 0 or less means that the player isn't in the ranking.
    SetPage("myRanking_state", _data->selfRankPosition > 0);
    using enum PanelRankActiveItem::Prize;
    // One state serves all the rows and the player's own: a claimed reward goes first, then a
    // mission that still runs.
    const auto prize = _data->isGetReward ? Taken : _info->GetIsInMissionTime() ? Ahead : Ready;
    SetGListRows<PanelRankActiveItem>(ItemList, _ranking.size(), [this, prize](auto& row, int32_t index) {
        row.SetData(_info->activityId, *_ranking[index], prize);
    });
    // A copy, because the rank is replaced by the player's position and _data should stay as it
    // was received.
    RoleRankListBean own = _data->selfRankInfo;
    own.rank = _data->selfRankPosition;
    _myItem->SetData(_info->activityId, own, prize);
}

void PanelRankActive::OnGetRewardClick(ui::Event&)
{
    if (!_data) return;
    Ask<GetActivityRankRewardtReq, GetActivityRankRewardtRep>(
        this, {.activityId = _info->activityId, .selfRankPosition = _data->selfRankPosition},
        &PanelRankActive::OnGetActivityRankRewardtRep);
}

void PanelRankActive::OnGetActivityRankRewardtRep(const GetActivityRankRewardtRep::Data&)
{
    // The reply's content isn't used: the goods to show are looked up by the place that was sent
    // with the claim.
    const auto rewards = PanelRankActiveItem::RewardsOf(_info->activityId, _data->selfRankPosition);
    if (!rewards.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(rewards));
    GameUtils::SynPlayerGem();
    // The new ranking brings isGetReward, which turns the button to "done".
    Request();
}
