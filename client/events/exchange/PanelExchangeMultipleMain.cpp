/*
 * Runs the page of exchanges for one activity. SetData asks the server for the player's goods and
 * use counts, the reply lands in _data, and the list is built by looking up the activity's task
 * ids in the table. A confirmed exchange returns fresh goods and counts, which replace the old
 * ones and refill the list without asking for the page again.
 */
#include "client/events/exchange/PanelExchangeMultipleMain.h"

#include "client/core/ConfigSets.h"
#include "client/events/exchange/PanelExchangeMultipleItem.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/activity.h"
#include "config/tables/daily.h"

#include <algorithm>

PANEL(PanelExchangeMultipleMain, nodes(ActiveTitle, TimeText, DescBtn, GItemList));

void PanelExchangeMultipleMain::SetData(Shared<DeadlineActiveInfo> info)
{
    if (!info) return;
    ActivityPage::SetData(info);
    AskToShow<LobbyGetExchangeActivityReq, LobbyGetExchangeActivityRep>(
        this, {.activityId = info->activityId}, &PanelExchangeMultipleMain::OnLobbyGetExchangeActivityRep);
}

void PanelExchangeMultipleMain::OnLobbyGetExchangeActivityRep(const LobbyGetExchangeActivityRep::Data& reply)
{
    _data = reply;
    TryUpdateView();
}

void PanelExchangeMultipleMain::UpdateView()
{
    ActiveTitle->Fill({_info->GetTitle()});
    DescBtn->SetTooltip(_info->GetContent());
    ShowTime(TimeText);
    RefreshItemList();
    if (IsAnother()) GItemList->GetScroll()->ScrollToTop(); // the list is still to come
}

void PanelExchangeMultipleMain::RefreshItemList()
{
    std::vector<const ExchangeTask*> exchanges;
    // _data may still belong to the activity shown before. The list then stays empty until the
    // matching reply arrives.
    if (_data.activityId == _info->activityId && _info->active_info)
        for (const int32_t id : config::ReadInts(_info->active_info->taskId(), '|'))
            if (const ExchangeTask* exchange = Config<TExchangeTask>().Get(id)) exchanges.push_back(exchange);
    // Stable, so exchanges of equal order keep their sequence from taskId.
    std::ranges::stable_sort(exchanges, {}, &ExchangeTask::order);
    SkeinTools::SetGListData<PanelExchangeMultipleItem>(
        GItemList, exchanges, [this](auto& item, const ExchangeTask* exchange, int32_t) {
            // The callback keeps the id by value, since the cell may show another exchange by the
            // time it runs.
            item.SetData(*exchange, _data, [this, id = exchange->id] { Exchange(id); });
        });
}

void PanelExchangeMultipleMain::Exchange(int32_t taskId)
{
    Ask<LobbyUseExchangeActivityReq, LobbyUseExchangeActivityRep>(this, {.taskId = taskId},
                                                                  &PanelExchangeMultipleMain::OnExchanged);
}

void PanelExchangeMultipleMain::OnExchanged(const LobbyUseExchangeActivityRep::Data& reply)
{
    // Only these two fields are replaced. The activityId stays, so the check in RefreshItemList
    // still passes.
    _data.goods = reply.goods;
    _data.activityMap = reply.activityMap;
    RefreshItemList();
    GameUtils::SynPlayerGem();
    if (const ExchangeTask* exchange = Config<TExchangeTask>().Get(reply.taskId))
        UIManager::Instance()->ShowGoodsResultShowDialog(
            ToRewards(PanelExchangeMultipleItem::GetRewardGoods(*exchange)));
}
