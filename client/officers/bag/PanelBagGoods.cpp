/*
 * Shows one cell of the bag with its number and, for goods that expire, a countdown. A click
 * passes the item's id to the owner, which marks the selection from outside.
 */
#include "client/officers/bag/PanelBagGoods.h"

#include "client/core/ConfigSets.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/ServerDate.h"
#include "client/ui/Countdown.h"
#include "client/ui/PlayerState.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

PANEL(PanelBagGoods, nodes(CommonGoodLoader, LimitTimeText), clicks(), controllers(Contr_Selected, Time));

void PanelBagGoods::SetData(const OfficerBagBean& item, std::function<void(int32_t)> selected)
{
    GoodData = item;
    _selectedCallback = std::move(selected);
    SkeinPanel::SetData();
}

void PanelBagGoods::Start()
{
    // The handler reads the members at the time of the click, so new data from SetData needs no
    // new listener.
    Panel->onClick.Add(this, [this](ui::Event&) {
        const auto selected = _selectedCallback; // which gives the cell new data
        selected(GoodData.itemId);
    });
    SetStart();
}

std::optional<int64_t> PanelBagGoods::EndOf(const Goods& goods)
{
    // A missing date compares as less than any time and gives none. An end equal to the present
    // moment counts as past.
    const auto end = ReadServerDate(goods.endTime());
    return end > ServerClock::Now() ? end : std::nullopt;
}

void PanelBagGoods::UpdateView()
{
    const Goods* goods = Config<TGoods>().Get(GoodData.itemId);
    const auto end = goods ? EndOf(*goods) : std::nullopt;
    SetPage("Time", end.has_value());
    // A cell can be given other goods later. Those without an end have to stop the countdown that
    // the former goods may have started.
    if (end)
        Countdown::Show(LimitTimeText, *end, [this] { LimitTimeText->SetText(""); });
    else
        Countdown::Stop(LimitTimeText);
    SkeinManager::CreateGLoaderObject<PanelPartGoods>(CommonGoodLoader)
        ->SetData(GoodData.itemId, GoodData.itemNum, false, 0, true, end.has_value());
}
