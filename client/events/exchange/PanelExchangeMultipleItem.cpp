/*
 * Shows one exchange as a row and asks the player before carrying it out. SetData works out the
 * needed goods, the counts held and the exchanges left, and UpdateView draws from these, so they
 * are filled before the base SetData is called. The state picks the button's page, and a confirmed
 * click runs the callback that the owner passed in.
 */
#include "client/events/exchange/PanelExchangeMultipleItem.h"

#include "client/core/texts/Localization.h"
#include "client/events/exchange/PanelExchangeMultipleGoodItem.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/goods/RewardIcons.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/daily.h"
#include "engine/Log.h"

#include <fmt/format.h>

PANEL(PanelExchangeMultipleItem, nodes(GDescText, ExchangeNumText, NeedGoodsList, RewardGoodsList),
      clicks(OnGetRewardClick), controllers(MissionButton_State, ExchangeTime));

// Goods that are there twice keep their place and take the last count.
static std::vector<config::GoodsCount> ReadGoods(const ExchangeTask& exchange, const char* field,
                                                 const std::string& text)
{
    const auto all = config::ReadGoods(text, '|', ';');
    // Split counts the pieces of the text, so a piece that did not become goods makes the sizes
    // differ. Three pieces with two read log an error, and the two are still used.
    if (all.size() != config::Split(text, '|').size())
        Log::Once(LogLevel::Error,
                  fmt::format("ExchangeTask id= {}  {} 格式错误 内容为：{}", exchange.id, field, text));
    std::vector<config::GoodsCount> goods;
    for (const auto& [id, count] : all)
        config::SetCount(goods, id, count);
    return goods;
}

std::vector<config::GoodsCount> PanelExchangeMultipleItem::GetNeedGoods(const ExchangeTask& exchange)
{
    return ReadGoods(exchange, "demand", exchange.demand());
}

std::vector<config::GoodsCount> PanelExchangeMultipleItem::GetRewardGoods(const ExchangeTask& exchange)
{
    return ReadGoods(exchange, "reward", exchange.reward());
}

void PanelExchangeMultipleItem::SetData(const ExchangeTask& shown, const LobbyGetExchangeActivityRep::Data& data,
                                        std::function<void()> confirmed)
{
    _exchange = &shown;
    _confirmed = std::move(confirmed);
    _needGoods = GetNeedGoods(shown);
    _held.clear();
    _hasAll = true;
    // Runs in step with _needGoods, so an index means the same goods in _held. Goods missing from
    // the reply count as 0 held and make _hasAll false.
    for (const auto& [id, count] : _needGoods) {
        const int32_t* owned = data.goods.Get(id);
        _held.push_back(owned ? *owned : 0);
        _hasAll = _hasAll && owned && *owned >= count;
    }
    const int32_t* used = data.activityMap.Get(shown.id);
    // With exchangeNum 5 and 2 used, 3 are left. No entry in the map means none used.
    _left = shown.exchangeNum - (used ? *used : 0);
    SkeinPanel::SetData();
}

// One whose times are none is over.
Span PanelExchangeMultipleItem::GetSpan() const
{
    return Span::Read(_exchange->conditionalStartTime(), _exchange->conditionalEndTime()).value_or(Span());
}

PanelExchangeMultipleItem::State PanelExchangeMultipleItem::GetState() const
{
    // The order decides: used up wins over closed, and closed over lacking.
    if (_left < 1) return UsedUp;
    if (!IsValidity()) return Closed;
    return _hasAll ? Possible : Lacking;
}

void PanelExchangeMultipleItem::UpdateView()
{
    const State state = GetState();
    SetPage("MissionButton_State", state);
    SetPage("ExchangeTime", state == Possible || state == Lacking);
    ExchangeNumText->SetText(std::to_string(_left));
    GDescText->SetText(_exchange->explain());
    SkeinTools::SetGListData<PanelExchangeMultipleGoodItem>(
        NeedGoodsList, _needGoods, [this](auto& item, const config::GoodsCount& goods, int32_t index) {
            item.SetData(goods.goodsId, _held[static_cast<size_t>(index)], goods.count);
        });
    ShowRewards(RewardGoodsList, GetRewardGoods(*_exchange));
}

// The row may show another exchange when the player has answered.
void PanelExchangeMultipleItem::OnGetRewardClick(ui::Event&)
{
    // Checked again here because the time may have run out since the row was drawn.
    if (!IsValidity()) return Tell("PanelExchangeActivity_Tip2");
    Confirm(this, "WARNING", Localization::Get("PanelExchangeActivity_Tip3"), _confirmed, OkOrNo);
}
