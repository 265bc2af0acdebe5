/*
 * Takes goods out of the source's depot when a trip begins, holds them in the line, and puts them
 * into the destination's depot a minute later, or back if that isn't possible. The lines of all
 * players stand in one list kept with the battle; the request handlers add, show and delete them.
 * MoveLoads goes over this list each second for a player and is what makes loads arrive, repeats
 * trips and removes finished lines. The cities to choose from are listed by a handler of their
 * own.
 */
#include "config/tables/goods.h"
#include "protocol/messages/common/kinds.h"
#include "protocol/messages/ls/army_city.h"
#include "protocol/messages/ls/army_transport.h"
#include "protocol/messages/ls/common.h"
#include "standin/battle/BattleServer.h"
#include "standin/battle/Nuclear.h"
#include "standin/battle/cities/AllianceLog.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"

#include <algorithm>

// Transport lines between cities. What they carry is on its way for a minute; some lines carry again and again.

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

namespace {

constexpr int64_t Way = 60'000; // milliseconds
constexpr int32_t Teams = 3, WeightLimit = 400;
// Territories are named after the block of their city.
constexpr int BlockSide = 64;

// A line is on its way as long as its load isn't empty, and waits otherwise. The code tells the
// two apart by load.empty() alone, so no entries of zero may get into the load.
struct Line {
    MapObjId id;
    TransportLineAddReq::Data order;
    EnterAttr from{}, to{}; // as they were when it was ordered
    int64_t start = 0;      // of the last trip, in milliseconds since 1970
    Purse::Goods load{};    // as long as it is on its way
    bool isDone = false;    // and won't go again

    bool IsOnce() const { return order.rate < 0; }
    // Counted from the last start, not from the arrival: with rate 2 it is two hours after it.
    // With rate 0 the product is 0 and Way takes its place, so the line sets out again when its
    // load has arrived.
    int64_t NextTrip() const { return start + std::max<int64_t>(order.rate * Hour, Way); }
    // Under way it is the time to the arrival, else the time to the next trip. A trip that is due
    // but hasn't been handled yet gives 0 and not a negative time.
    int64_t Left() const { return std::max<int64_t>((load.empty() ? NextTrip() : start + Way) - Now(), 0); }
};
// Of a battle: others see what comes to them.
struct Lines {
    std::vector<Line> all;
    int32_t lastId = 0;

    int64_t CountOf(int64_t role) const
    {
        return std::ranges::count(all, role, [](const Line& line) { return line.id.owner; });
    }
};

// A building's lines are those of its city, also the works': they have no store.
MapObjId CityOf(const Battlefield& field, const Side& side, const MapObjId& id)
{
    // An id that isn't on the field falls back to the side's own city. What has a depot is a city
    // itself; anything else is looked up by the land.
    const auto* place = field.Find(id);
    if (!place) return side.city;
    return place->depot ? id : field.land.CityOf(*place);
}

Shared<PlayerCityListItem> Describe(const EnterAttr& city, const MapObjId& capital)
{
    // The block's column takes the low 14 bits of terId, its row the next 14 and the kind the top.
    // A city at (200, 130) is in column 3 and row 2: 3 | 2 << 14 = 32771, before the kind is
    // added.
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
    // It is paid for the order; later trips of the same line cost nothing.
    return city.isGang() ? 0 : 100;
}

TransType KindOf(const TransportLineAddReq::Data& order)
{
    // The weapon's path decides before the owners do. Then it goes by who owns both ends: alliance
    // to alliance is GangTrade, alliance to player Assign, player to alliance Donate, and between
    // players MyselfCity or AliesCity, as the owner is the same or not.
    if (order.transPath.value == TransPath::Nuclear) return {TransType::NuclearTrade};
    const bool isGiven = MapObjId::isGang(order.destCityId.owner);
    if (MapObjId::isGang(order.srcCityId.owner)) return {uint8_t(isGiven ? TransType::GangTrade : TransType::Assign)};
    if (isGiven) return {TransType::Donate};
    return {uint8_t(order.srcCityId.owner == order.destCityId.owner ? TransType::MyselfCity : TransType::AliesCity)};
}

// A city that has changed hands keeps the name that it had.
Shared<TransportListItemInfo> Describe(const Line& line, const Battlefield& field, const EnterAttr& other)
{
    const auto* city = field.Find(other.id);
    return Share(TransportListItemInfo{
        .id = line.id,
        ._destName = city ? city->state._name : other._name,
        .single = line.IsOnce(),
        .interval = line.order.rate,
        .leftTime = static_cast<int32_t>(line.Left() / 1000),
        .transType = KindOf(line.order),
        .status = {uint8_t(line.load.empty() ? TransStatus::waiting : TransStatus::Transporting)}});
}

// Whoever sends something into space needs the citadel, or a friend who holds it.
const EnterAttr* LaunchSite(const Battlefield& field, int64_t role)
{
    const auto* citadel = field.land.Citadel();
    return citadel && !field.diplomacy.AreFoes(role, citadel->state.id.owner) ? &citadel->state : nullptr;
}

int32_t TypeOf(int32_t goods)
{
    // The ids are ordered by type, so two bounds suffice: 1001 itself is already an Armament, and
    // what lies below GT_FOOD is a Resource.
    constexpr int32_t FirstSupply = GT_FOOD, FirstWeapon = 1001;
    return goods >= FirstWeapon ? GoodsType::Armament : goods >= FirstSupply ? GoodsType::Supply : GoodsType::Resource;
}

// What members and their alliance's cities give each other stands in its log: "goods|count|goods|count".
void AddToLog(AllianceLogs& logs, const Battlefield& field, const std::string& member,
              const TransportLineAddReq::Data& order, const TGoods& goods)
{
    const bool isGiven = MapObjId::isGang(order.destCityId.owner);
    // Both ends belong to alliances, or neither does: then nothing was given or handed out, and
    // nothing is logged.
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
    // Asked for a new order and again before a later trip, as cities, alliances and friendships
    // may have changed in between.
    const int64_t from = order.srcCityId.owner;
    return order.srcCityId != order.destCityId && player.field.Find(order.srcCityId) &&
           player.field.Find(order.destCityId) && (from == player.roleId || from == player.side.alliance) &&
           !player.field.diplomacy.AreFoes(player.roleId, order.destCityId.owner);
}

static bool HasAll(const Depot& depot, const TransportLineAddReq::Data& order)
{
    return std::ranges::all_of(order.goodsList, [&](const auto& item) {
        const auto stored = depot.goods.find(item->goodsId);
        return item->num > 0 && stored != depot.goods.end() && stored->second >= item->num;
    });
}

// --- Trips

// It takes what there is of its goods.
static void SetOut(Line& line, Depot& depot)
{
    // The start is set even if the depot has none of the goods: the line then waits a full
    // interval before it tries again. Amounts of zero stay out of the load, and two entries for
    // the same goods add up.
    line.start = Now();
    for (const auto& item : line.order.goodsList)
        if (const int32_t taken = depot.Take(item->goodsId, item->num)) line.load[item->goodsId] += taken;
}

// Where nobody is there to take it, the player does.
static void Store(Player& player, const Purse::Goods& load, const MapObjId& city)
{
    Depot* depot = player.field.land.DepotAt(city);
    if (!depot) return Give(player, load);
    for (const auto& [id, count] : load)
        depot->goods[id] += count;
}

static void Unload(Player& player, Line& line)
{
    // The load leaves the line before it is shared out, so the line counts as waiting from here on
    // and the goods can't be delivered twice.
    Purse::Goods load = std::exchange(line.load, {});
    line.isDone = line.IsOnce();
    const bool isDonation = line.order.transPath.value == TransPath::Nuclear;
    // A donation arrives if there is a launch site at this moment, other goods if the destination
    // still has a depot.
    const bool hasArrived = isDonation ? LaunchSite(player.field, player.roleId) != nullptr
                                       : player.field.land.DepotAt(line.order.destCityId) != nullptr;
    // What the weapon doesn't need goes back, and isn't told as brought there.
    if (isDonation && hasArrived) {
        // Donate returns what it didn't use. Of 50 sent with 20 left over, 30 are told as brought
        // and 20 go back to the source; goods that are wholly left over drop out of the report.
        const Purse::Goods left = Donate(player, load);
        for (const auto& [id, count] : left)
            if ((load[id] -= count) == 0) load.erase(id);
        Store(player, left, line.order.srcCityId);
        return TellTransport(player, line.from, line.to, load, hasArrived);
    }
    TellTransport(player, line.from, line.to, load, hasArrived);
    Store(player, load, hasArrived ? line.order.destCityId : line.order.srcCityId);
}

// What somebody has sent who has left the battle comes to those whom it is for.
static bool LooksAfter(const Player& player, const Line& line)
{
    // Several players of the receiving side may look after the same line. The first of them
    // empties the load, so the others find nothing to unload.
    return line.id.owner == player.roleId ||
           (!player.battle.players.contains(line.id.owner) && player.side.Holds(line.order.destCityId.owner));
}

// A line ends with its cities, and when its player may not order it any more.
static void MoveLoads(Player& player)
{
    std::vector<Line>& lines = player.battle.Kept<Lines>().all;
    for (Line& line : lines) {
        if (!LooksAfter(player, line)) continue;
        // Unloading comes before the test for a new trip, so a line with rate 0 can arrive and set
        // out again in the same pass.
        if (!line.load.empty() && Now() >= line.start + Way) Unload(player, line);
        if (!line.load.empty() || line.isDone) continue;
        Depot* depot = player.field.land.DepotAt(line.order.srcCityId);
        // The depot is tested first, as SetOut below needs it. A line whose player has left may
        // still bring its last load, but ends here instead of starting again.
        line.isDone = !depot || line.id.owner != player.roleId || !IsPossible(player, line.order);
        if (!line.isDone && Now() >= line.NextTrip()) SetOut(line, *depot);
    }
    std::erase_if(lines, [](const Line& line) { return line.isDone; });
}

static const BattleFeature cities([](BattleServer& server) {
    server.On<PlayerCityListReq>([&server](const auto& request, Player& player, Peer& client) {
        PlayerCityListRes::Data list{.cityId = CityOf(player.field, player.side, request.tradeId)};
        for (const auto& unit : player.field.Units()) {
            const EnterAttr& city = unit.state;
            if (!unit.depot) continue;
            const auto entry = Describe(city, player.side.city);
            const bool isFriendly = !player.field.diplomacy.AreFoes(player.roleId, city.id.owner);
            if (player.side.alliance > 0 && city.gangId == player.side.alliance &&
                server.LeaderPointsFor(player.battle, city) > 0)
                list.gangSpecialCitiesLeader.push_back(entry);
            // The first match decides, so a city is in one of these three lists at most.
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
    server.EachSecond(MoveLoads);
    server.On<TransportListReq>([](const auto& request, Player& player, Peer& client) {
        const Lines& lines = player.battle.Kept<Lines>();
        const MapObjId id = CityOf(player.field, player.side, request.tradeId);
        const auto* city = player.field.Find(id);
        TransportListRes::Data list{._cityName = city ? city->state._name : "",
                                    .currTransLines = static_cast<int32_t>(lines.CountOf(player.roleId)),
                                    .maxTransLines = Teams};
        if (const auto* site = LaunchSite(player.field, player.roleId)) list.nuclearCityId = site->id;
        for (const Line& line : lines.all) {
            if (line.order.srcCityId == id && line.id.owner == player.roleId)
                list.sendList.push_back(Describe(line, player.field, line.to));
            // What is on its way to the city is shown whoever sent it; waiting lines are not.
            if (line.order.destCityId == id && !line.load.empty())
                list.receiveList.push_back(Describe(line, player.field, line.from));
        }
        client.Send<TransportListRes>(list);
    });
    server.On<TransportGetLineInfoReq>([goods](const auto& request, Player& player, Peer& client) {
        TransportGetLineInfoRes::Data info{.srcCityId = request.srcCityId,
                                           .destCityId = request.destCityId,
                                           .money = PriceFrom(request.srcCityId),
                                           .currTransLineCount =
                                               static_cast<int32_t>(player.battle.Kept<Lines>().CountOf(player.roleId)),
                                           .totalTransLineCount = Teams,
                                           .distence = request.destValid ? static_cast<int32_t>(Way / 1000) : 0,
                                           .weightMax = WeightLimit};
        const Depot* depot = request.showGoods ? player.field.land.DepotAt(request.srcCityId) : nullptr;
        for (const auto& [id, count] : depot ? depot->goods : Purse::Goods())
            if (const auto* row = goods->Get(id); row && count > 0)
                info.goodsList.push_back(Share(TransportGoodsInfo{.goodsId = id,
                                                                  .goodsType = TypeOf(id),
                                                                  ._goodsName = row->_name,
                                                                  .num = count,
                                                                  .weight = row->loadFactor}));
        client.Send<TransportGetLineInfoRes>(info);
    });
    server.On<TransportLineAddReq>([goods](const auto& order, Player& player, Peer& client) {
        Lines& lines = player.battle.Kept<Lines>();
        Depot* depot = player.field.land.DepotAt(order.srcCityId);
        // The checks go from the cities to the goods to the number of lines, and the payment comes
        // last, so a refused order costs nothing. HasAll may use the depot because the test for it
        // stands before.
        const int32_t refusal = !depot || !IsPossible(player, order) ? NotUsable
                                : !HasAll(*depot, order)             ? LackGoods
                                : lines.CountOf(player.roleId) >= Teams
                                    ? NoTeam
                                    : Pay(player, {{GT_MONEY, PriceFrom(order.srcCityId)}});
        if (refusal == 0) {
            // Both are there: IsPossible has found them. The line copies them, and so keeps their
            // names and places if the cities are lost.
            const EnterAttr &from = player.field.Find(order.srcCityId)->state,
                            &to = player.field.Find(order.destCityId)->state;
            // The first trip begins at once. SetOut gets the new line by the reference from
            // emplace_back, which holds until the list grows again.
            SetOut(lines.all.emplace_back(Line{{player.roleId, ++lines.lastId}, order, from, to}), *depot);
            // KindOf gives NuclearTrade for the weapon's path, so such an order doesn't count as a
            // donation here, even to an alliance's city.
            if (KindOf(order).value == TransType::Donate) Count(player, DeedKind::DonateTimes);
            AddToLog(player.battle.Kept<AllianceLogs>(), player.field, player.side.name, order, *goods);
        }
        Answer<TransportLineAddReq>(client, refusal);
    });
    server.On<TransListItemDelReq>([](const auto& request, Player& player, Peer&) {
        std::vector<Line>& lines = player.battle.Kept<Lines>().all;
        const auto line = std::ranges::find(lines, request.lineId, &Line::id);
        if (line == lines.end() || line->id.owner != player.roleId) return;
        // Goods under way are back at once. For a waiting line the load is empty and nothing is
        // stored.
        Store(player, line->load, line->order.srcCityId);
        lines.erase(line);
    });
    server.On<TransListItemDetailReq>([goods](const auto& request, Player& player, Peer& client) {
        const std::vector<Line>& lines = player.battle.Kept<Lines>().all;
        const auto line = std::ranges::find(lines, request.lineId, &Line::id);
        if (line == lines.end()) return client.Send<TransportListItemDetailRes>({});
        TransportListItemDetailRes::Data detail{.totalWeight = WeightLimit, .rate = line->order.rate};
        // The amounts are those of the order and not of the load, so a waiting line shows them
        // too.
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
