/*
 * Shows the player's stock of the battlefield's special good and counts down to the next
 * production. The panel stays hidden until a LogicSpecialProductRes arrives; each one replaces
 * _data, redraws the panel and restarts the countdown. The static functions let other windows read
 * the same data through _instance, and they cope with a panel that is missing or has heard nothing
 * yet. Time is worked out from the server's clock and the moment of the last production.
 */
#include "client/battle/situation/PanelSpecialProduct.h"

#include "client/battle/map/SpecialCities.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/situation/SitutationManager.h"
#include "client/battle/view/PanelHudText.h"
#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/TimeText.h"
#include "client/session/battlefield/BattlefieldSwitches.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/goods.h"
#include "config/tables/territory.h"

#include <algorithm>

PANEL(PanelSpecialProduct, nodes(ProductIcon, ProductNum, ProductUpdateTime));

static constexpr int64_t Minute = 60;

Ref<PanelSpecialProduct> PanelSpecialProduct::_instance;

void PanelSpecialProduct::Start()
{
    Panel->onClick.Add(this, &PanelSpecialProduct::OnProductClick);
    SetStart();
    Panel->SetVisible(false); // until the server has told
    if (!GameUtils::IsSpecialBattle()) return;
    Listen<LogicSpecialProductRes>(&PanelSpecialProduct::OnLogicSpecialProductRes);
    AskQuietly<LogicSpecialProductReq, LogicSpecialProductRes>(this);
}

// What a city of the player brings: nothing while its actor is in the Pacifying state, otherwise
// what the rules of its place say. A city without an actor at the moment counts as not pacifying.
static std::optional<config::GoodsCount> ProductOf(const CityAttr& city)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(city.id);
    if (actor && actor->HasState(MapObjState::Pacifying)) return {};
    return ProductOf(Config<TSpecialCityRules>().Get(GameUtils::GetCityRuleId(city.pos)));
}

static void ShowProducts()
{
    for (const auto& city : PlayerManager::MainPlayer()._cities)
        if (const auto product = ProductOf(*city))
            PanelHudText::ShowGoods({city->pos.x, 0, city->pos.y}, {{product->goodsId, product->count}});
}

void PanelSpecialProduct::OnLogicSpecialProductRes(const LogicSpecialProductRes::Data& reply)
{
    constexpr int64_t JustNow = 5000; // milliseconds: the news were on their way
    _data = reply;
    _hasData = true;
    SetData();
    // The goods pop up over the cities just for a fresh production. One of 3000 ms ago is shown,
    // one of 6000 ms ago is not, as when the panel asks in the middle of a period.
    if (ServerClock::Now() - _data.produceLastTime < JustNow) ShowProducts();
}

void PanelSpecialProduct::UpdateView()
{
    Panel->SetVisible(true);
    ProductNum->SetText(std::to_string(_data.productGoods));
    const int32_t id = GameUtils::GetProduceGoodsId();
    if (const Goods* goods = id > 0 ? GoodsManager::GetGoods(id) : nullptr) ShowIcon(ProductIcon, goods->icon());
    // Every reply leads here again, so the old countdown ends before a new one takes its place.
    _countdown.Stop();
    _countdown = Every(1, 1, [this] { UpdateProductTime(); });
    // The timer's first turn comes later; this fills in the time without waiting for it.
    UpdateProductTime();
}

void PanelSpecialProduct::ShowHeld(const Ref<ui::Loader>& goods, const Ref<ui::Text>& number, bool hasFrame)
{
    if (!_instance || !_instance->_hasData) return;
    number->SetText(std::to_string(_instance->_data.productGoods));
    const int32_t id = GameUtils::GetProduceGoodsId();
    if (id > 0) SkeinManager::CreateGLoaderObject<PanelPartGoods>(goods)->SetData(id, 0, true, 0, hasFrame);
}

std::string PanelSpecialProduct::TimeLeft()
{
    // With no data the time left counts as 0, which the next line shows as less than one minute.
    const int64_t left = _instance && _instance->_hasData ? _instance->SecondsLeft() : 0;
    return left < Minute ? "<" + TimeText({{1, 'M'}}) : Utility::SecondsToTimeLeftString(static_cast<double>(left));
}

int64_t PanelSpecialProduct::SecondsLeft() const
{
    // The period is in minutes, the clock in milliseconds. With a period of 60 and 600000 ms gone,
    // 3600 - 600 = 3000 seconds are left. The result drops below 0 when the next production is
    // overdue.
    return _data.period * Minute - (ServerClock::Now() - _data.produceLastTime) / 1000;
}

void PanelSpecialProduct::UpdateProductTime()
{
    // The server tells only those who have got something.
    const auto hasProducts = [] {
        return Session::EnterBattleData->gangId > 0 &&
               std::ranges::any_of(PlayerManager::MainPlayer()._cities,
                                   [](const auto& city) { return ProductOf(*city).has_value(); });
    };
    // A player without products starts the next period here by himself. One who has products keeps
    // the old time, and sees less than a minute left until the reply comes.
    if (SecondsLeft() <= 0 && !hasProducts()) _data.produceLastTime = ServerClock::Now();
    ProductUpdateTime->Fill({TimeLeft()});
}

void PanelSpecialProduct::OnProductClick(ui::Event&)
{
    SitutationManager::Instance()->ShowPanel(PanelSituationMain::TabName::PanelSituationSpecialProduct);
}
