#include "config/tables/goods.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_city.h"
#include "protocol/messages/ls/army_transport.h"
#include "protocol/messages/ls/common.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Depot.h"
#include "standin/battle/cities/AllianceLog.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// Transport lines between cities. What they carry is on its way for a minute.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

namespace {

constexpr int64_t Way = 60'000; // milliseconds
constexpr int32_t Teams = 3, WeightLimit = 400;
// Territories are named after the block of their city.
constexpr int BlockSide = 64;

struct Line {
    MapObjId id;
    TransportLineAddReq::Data order;
    int64_t start = 0;

    bool IsOnce() const { return order.rate < 0; }
    int64_t Left() const
    {
        const int64_t passed = Now() - start;
        return IsOnce() ? std::max<int64_t>(0, Way - passed) : Way - passed % Way;
    }
};
struct Lines {
    std::vector<Line> all;
    int32_t lastId = 0;
};

bool IsCentre(const EnterAttr& object)
{
    return BranchOf(object) == Branch::Centre;
}

// A building's lines are those of its city.
MapObjId CityOf(const Battlefield& field, const Side& side, const MapObjId& id)
{
    const auto* place = field.Find(id);
    if (!place) return side.city;
    return IsCentre(place->state) ? id : field.land.CityOf(*place);
}

Shared<PlayerCityListItem> Describe(const EnterAttr& city, const MapObjId& capital)
{
    const int32_t column = static_cast<int32_t>(city.curpos.x) / BlockSide,
                  row = static_cast<int32_t>(city.curpos.y) / BlockSide;
    return Share(PlayerCityListItem{._roleNname = city._pName,
                                    .cityId = city.id,
                                    ._name = city._name,
                                    .cityLevel = city.level,
                                    .surrender = false,
                                    .capital = city.id == capital,
                                    .terId = column | row << 14 | Ground::CityKind << 28});
}

// Lines from the alliance's cities are free.
int32_t PriceFrom(const MapObjId& city)
{
    return city.isGang() ? 0 : 100;
}

TransType KindOf(const TransportLineAddReq::Data& order)
{
    const bool isGiven = MapObjId::isGang(order.destCityId.owner);
    if (MapObjId::isGang(order.srcCityId.owner)) return {uint8_t(isGiven ? TransType::GangTrade : TransType::Assign)};
    return {uint8_t(isGiven ? TransType::Donate : TransType::MyselfCity)};
}

Shared<TransportListItemInfo> Describe(const Line& line, const Battlefield& field, const MapObjId& other)
{
    const auto* city = field.Find(other);
    return Share(TransportListItemInfo{.id = line.id,
                                       ._destName = city ? city->state._name : "",
                                       .single = line.IsOnce(),
                                       .interval = line.order.rate,
                                       .leftTime = static_cast<int32_t>(line.Left() / 1000),
                                       .transType = KindOf(line.order),
                                       .status = {TransStatus::Transporting}});
}

// Whoever sends something into space needs the citadel, or a friend who holds it.
const EnterAttr* LaunchSite(const Battlefield& field, int64_t role)
{
    const auto* citadel = field.land.Citadel();
    return citadel && !field.diplomacy.AreFoes(role, citadel->state.id.owner) ? &citadel->state : nullptr;
}

int32_t TypeOf(int32_t goods)
{
    constexpr int32_t FirstSupply = GT_FOOD, FirstWeapon = 1001;
    return goods >= FirstWeapon ? GoodsType::Armament : goods >= FirstSupply ? GoodsType::Supply : GoodsType::Resource;
}

// What members and their alliance's cities give each other stands in its log: "goods|count|goods|count".
void AddToLog(AllianceLogs& logs, const Battlefield& field, const std::string& member,
              const TransportLineAddReq::Data& order, const TGoods& goods)
{
    const bool isGiven = MapObjId::isGang(order.destCityId.owner);
    if (isGiven == MapObjId::isGang(order.srcCityId.owner)) return;
    const auto* city = field.Find(isGiven ? order.destCityId : order.srcCityId);
    if (!city) return;
    std::string list;
    for (const auto& item : order.goodsList)
        if (const auto* row = goods.Get(item->goodsId)) list += row->_name + "|" + std::to_string(item->num) + "|";
    constexpr int32_t InPairs = 7;
    logs.all[city->state.id.owner].push_back(
        Share(GangLogInfo{.time = Now(),
                          .type = InPairs,
                          .template_ = isGiven ? AllianceLogs::Given : AllianceLogs::HandedOut,
                          .paramMap = {Share(LogProperty{"{0}", member}), Share(LogProperty{"{1}", city->state._name}),
                                       Share(LogProperty{"{2}", list})}}));
}

}

// From the own cities and the alliance's to whoever is no foe.
static bool IsPossible(const Player& player, const TransportLineAddReq::Data& order)
{
    const int64_t from = order.srcCityId.owner;
    return order.srcCityId != order.destCityId && player.field.Find(order.srcCityId) &&
           player.field.Find(order.destCityId) && (from == player.roleId || from == player.side.alliance) &&
           !player.field.diplomacy.AreFoes(player.roleId, order.destCityId.owner);
}

static bool HasAll(Depot& depot, const TransportLineAddReq::Data& order)
{
    return std::ranges::all_of(
        order.goodsList, [&](const auto& item) { return item->num > 0 && depot.goods[item->goodsId] >= item->num; });
}

// All cities of an owner share one store, so only gifts change anything.
static void Move(Depots& depots, const TransportLineAddReq::Data& order)
{
    if (order.srcCityId.owner == order.destCityId.owner) return;
    for (const auto& item : order.goodsList)
        if (depots[order.srcCityId.owner].Take(item->goodsId, item->num))
            depots[order.destCityId.owner].goods[item->goodsId] += item->num;
}

static const BattleFeature cities([](BattleServer& server) {
    server.On<PlayerCityListReq>([](const auto& request, Player& player, Peer& client) {
        PlayerCityListRes::Data list{.cityId = CityOf(player.field, player.side, request.tradeId)};
        for (const auto& unit : player.field.Units()) {
            const EnterAttr& city = unit.state;
            if (!IsCentre(city)) continue;
            const auto entry = Describe(city, player.side.city);
            const bool isFriendly = !player.field.diplomacy.AreFoes(player.roleId, city.id.owner);
            if (player.side.alliance > 0 && city.gangId == player.side.alliance)
                list.gangSpecialCitiesLeader.push_back(entry);
            if (city.id.owner == player.roleId)
                list.myCities.push_back(entry);
            else if (city.id.owner == player.side.alliance)
                list.gangCities.push_back(entry);
            else if (isFriendly)
                list.alliesCities.push_back(entry);
            if (isFriendly) list.allCities.push_back(entry);
        }
        if (const auto* site = LaunchSite(player.field, player.roleId))
            list.nuclearCities = {Describe(*site, player.side.city)};
        client.Send<PlayerCityListRes>(list);
    });
});

static const BattleFeature transport([](BattleServer& server) {
    const auto goods = std::make_shared<const TGoods>(server.content.ReadTable<TGoods>("tgoods"));
    server.On<TransportListReq>([](const auto& request, Player& player, Peer& client) {
        auto& lines = player.battle.Kept<std::map<int64_t, Lines>>()[player.roleId].all;
        std::erase_if(lines, [](const Line& line) { return line.IsOnce() && line.Left() == 0; });
        const MapObjId id = CityOf(player.field, player.side, request.tradeId);
        const auto* city = player.field.Find(id);
        TransportListRes::Data list{._cityName = city ? city->state._name : "", .maxTransLines = Teams};
        if (const auto* site = LaunchSite(player.field, player.roleId)) list.nuclearCityId = site->id;
        for (const Line& line : lines) {
            if (line.order.srcCityId == id)
                list.sendList.push_back(Describe(line, player.field, line.order.destCityId));
            if (line.order.destCityId == id)
                list.receiveList.push_back(Describe(line, player.field, line.order.srcCityId));
        }
        list.currTransLines = static_cast<int32_t>(list.sendList.size());
        client.Send<TransportListRes>(list);
    });
    server.On<TransportGetLineInfoReq>([goods](const auto& request, Player& player, Peer& client) {
        const auto& lines = player.battle.Kept<std::map<int64_t, Lines>>()[player.roleId].all;
        TransportGetLineInfoRes::Data info{.srcCityId = request.srcCityId,
                                           .destCityId = request.destCityId,
                                           .money = PriceFrom(request.srcCityId),
                                           .currTransLineCount = static_cast<int32_t>(lines.size()),
                                           .totalTransLineCount = Teams,
                                           .distence = request.destValid ? static_cast<int32_t>(Way / 1000) : 0,
                                           .weightMax = WeightLimit};
        if (request.showGoods)
            for (const auto& [id, count] : player.battle.Kept<Depots>()[request.srcCityId.owner].goods)
                if (const auto* row = goods->Get(id); row && count > 0)
                    info.goodsList.push_back(Share(TransportGoodsInfo{.goodsId = id,
                                                                      .goodsType = TypeOf(id),
                                                                      ._goodsName = row->_name,
                                                                      .num = count,
                                                                      .weight = row->loadFactor}));
        client.Send<TransportGetLineInfoRes>(info);
    });
    server.On<TransportLineAddReq>([goods](const auto& order, Player& player, Peer& client) {
        Lines& lines = player.battle.Kept<std::map<int64_t, Lines>>()[player.roleId];
        Depots& depots = player.battle.Kept<Depots>();
        const int32_t refusal = !IsPossible(player, order)                                         ? NotUsable
                                : !HasAll(depots[order.srcCityId.owner], order)                    ? LackGoods
                                : std::ssize(lines.all) >= Teams                                   ? NoTeam
                                : !player.role.purse.Pay({{GT_MONEY, PriceFrom(order.srcCityId)}}) ? LackMoney
                                                                                                   : 0;
        if (refusal == 0) {
            lines.all.push_back({{player.roleId, ++lines.lastId}, order, Now()});
            Move(depots, order);
            AddToLog(player.battle.Kept<AllianceLogs>(), player.field, player.side.name, order, *goods);
        }
        Answer<TransportLineAddReq>(client, refusal);
    });
    server.On<TransListItemDelReq>([](const auto& request, Player& player, Peer&) {
        std::erase_if(player.battle.Kept<std::map<int64_t, Lines>>()[player.roleId].all,
                      [&](const Line& line) { return line.id == request.lineId; });
    });
    server.On<TransListItemDetailReq>([goods](const auto& request, Player& player, Peer& client) {
        const auto& lines = player.battle.Kept<std::map<int64_t, Lines>>()[player.roleId].all;
        const auto line = std::ranges::find(lines, request.lineId, &Line::id);
        if (line == lines.end()) return client.Send<TransportListItemDetailRes>({});
        TransportListItemDetailRes::Data detail{.totalWeight = WeightLimit, .rate = line->order.rate};
        for (const auto& item : line->order.goodsList)
            if (const auto* row = goods->Get(item->goodsId))
                detail.goodsList.push_back(Share(TransportListItemDetail{._name = row->_name,
                                                                         .type = {TypeOf(item->goodsId)},
                                                                         .unitWeight = row->loadFactor,
                                                                         .totalCount = item->num,
                                                                         .leftCount = item->num}));
        client.Send<TransportListItemDetailRes>(detail);
    });
});

}
