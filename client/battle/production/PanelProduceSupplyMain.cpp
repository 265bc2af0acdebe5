/*
 * Shows what a factory can make as supplies and what it is making, both from one reply.
 * RequestQueue asks, OnSupplyProductListRes keeps the reply in _data, and UpdateQueue turns its
 * queue into the State that the base shows and times. UpdateView reads the same _data for the
 * stocks in the title and for the catalog, whose items order through the base.
 */
#include "client/battle/production/PanelProduceSupplyMain.h"

#include "client/battle/production/PanelProduceSupplyItem.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/goods.h"

PANEL(PanelProduceSupplyMain,
      nodes(TitleResourceCom, GItemList, QueueList, CountValueLabel, TotalTimeValueLabel, WorkingLoader),
      clicks(OnCloseClick, OnAllQuickBtnClick), controllers(MoreIcon_State, WorkState_Change, Queue_IsShow));

void PanelProduceSupplyMain::OnCreate()
{
    FactoryQueue::OnCreate();
    Listen<SupplyProductListRes>(&PanelProduceSupplyMain::OnSupplyProductListRes);
}

void PanelProduceSupplyMain::RequestQueue()
{
    AskToShow<SupplyProductListReq, SupplyProductListRes>(this, {.id = _factory});
}

void PanelProduceSupplyMain::OnSupplyProductListRes(const Shared<SupplyProductListRes::Data>& reply)
{
    // A reply about another factory would be shown here while orders still go to _factory.
    if (reply->id != _factory) return;
    // Stored first, since UpdateQueue and UpdateView both read it.
    _data = reply;
    UpdateQueue();
}

void PanelProduceSupplyMain::UpdateView()
{
    FactoryQueue::UpdateView();
    SkeinManager::AddComponentScript<PanelTitleResource>(TitleResourceCom)
        ->SetData({.food = _data->food, .fuel = _data->fuel, .bullet = _data->bullet});
    UpdateCatalog();
}

void PanelProduceSupplyMain::UpdateCatalog()
{
    SkeinTools::SetGListData<PanelProduceSupplyItem>(
        GItemList, _data->itemList, [this](PanelProduceSupplyItem& item, const auto& supply, int32_t) {
            // The id is copied into the callback, which may run after a newer reply has replaced
            // this one.
            item.SetData(supply, _data->money, [this, goods = supply->goodsId] {
                Order(goods);
                Monitor::MakeSupply(goods);
            });
        });
}

void PanelProduceSupplyMain::UpdateQueue()
{
    const SupplyQueueInfo& queue = _data->queueinfo;
    // curTime is what is left: of 60 seconds with curTime 45, 15 have passed.
    State state{.buildId = _factory,
                .quickType = QuickType::Supplies,
                .passTime = static_cast<float>(queue.curTotalTime - queue.curTime),
                .totalTime = static_cast<float>(queue.totalTime)};
    for (const int32_t goods : queue.buildList) {
        const Goods* row = GoodsManager::GetGoods(goods);
        // The size before the push is the index: 0 for the entry in work, then 1, 2 and so on.
        state.entries.push_back({.index = static_cast<int32_t>(state.entries.size()),
                                 .id = goods,
                                 .name = row ? row->name() : "",
                                 .iconName = row ? row->icon() : "",
                                 .costTime = static_cast<float>(queue.curTotalTime),
                                 .quickType = QuickType::Supplies});
    }
    SetData(std::move(state));
}
