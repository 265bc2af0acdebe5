#include "client/events/ranking/PanelRankActive.h"

#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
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
    if (info && _info && info->activityId != _info->activityId) {
        _data = nullptr;
        ItemList->ScrollTo(0);
    }
    ActivityPage::SetData(std::move(info));
    if (_info) Request();
}

void PanelRankActive::Start()
{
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

PanelRankActive::Race PanelRankActive::GetRace() const
{
    if (!_info->GetMissionIsStart()) return Race::Coming;
    return _info->GetIsInMissionTime() ? Race::Going : Race::Over;
}

void PanelRankActive::UpdateView()
{
    Title->Fill({_info->GetTitle()});
    DesBtn->SetTooltip(_info->GetContent());
    const int64_t now = ServerClock::Now();
    Countdown::Show(TimeLabel, now + _info->GetGetRewardEndLeftTime() * 1000, {}, UtilityTools::SetTimeTextOrForEver);
    const Race race = GetRace();
    // When it begins there are places, and when it ends they are final.
    const int64_t left = race == Race::Coming ? _info->GetMissionStartLeftTime() : _info->GetMissionEndLeftTime();
    if (race != Race::Over)
        Countdown::Show(RewardTimeLabel, now + (left + 1) * 1000, [this] {
            TryUpdateView();
            Request();
        });
    SetPage("claimBTN_state", race == Race::Coming          ? "coming"
                              : race == Race::Going         ? "going"
                              : _data && _data->isGetReward ? "done"
                                                            : "ready");
    _data ? ShowList() : SetPage("noContent", "unknown");
}

void PanelRankActive::ShowList()
{
    const Race race = GetRace();
    _ranking.clear();
    for (const auto& [place, role] : _data->roleRankListMap)
        _ranking.push_back(role);
    std::ranges::stable_sort(_ranking, {}, [](const auto& role) { return role->rank; });
    SetPage("noContent", !_ranking.empty() ? "some" : race == Race::Coming ? "coming" : "none");
    SetPage("myRanking_state", _data->selfRankPosition > 0);
    const PanelRankActiveItem::Prize prize = race != Race::Over   ? PanelRankActiveItem::Prize::Ahead
                                             : _data->isGetReward ? PanelRankActiveItem::Prize::Taken
                                                                  : PanelRankActiveItem::Prize::Ready;
    SetGListRows<PanelRankActiveItem>(ItemList, _ranking.size(), [this, prize](auto& row, int32_t index) {
        row.SetData(_info->activityId, *_ranking[index], prize);
    });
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
    const auto rewards = PanelRankActiveItem::RewardsOf(_info->activityId, _data->selfRankPosition);
    if (!rewards.empty()) UIManager::Instance()->ShowGoodsResultShowDialog(ToRewards(rewards));
    GameUtils::SynPlayerGem();
    Request();
}
