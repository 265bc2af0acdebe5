/*
 * Offers players things to collect during a battle, and keeps and sends the log of what happened
 * there. What was collected is kept by player, and requests change it, while a check each second
 * moves the waiting taxes when the capital changes. Log entries are built by Describe, then Tell
 * sends them to a player and stores them through Keep, for his role and for his alliance if he has
 * one. The Tell functions further down and BattleServer::Report turn captures, strikes, transports
 * and losses into such entries.
 */
#include "config/GoodType.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/login_log.h"
#include "protocol/messages/ls/mission.h"
#include "standin/battle/BattleServer.h"
#include "standin/people/AllianceRecords.h"
#include "standin/world/Now.h"
#include "standin/world/Refusals.h"
#include "standin/world/TextAbout.h"

#include <fmt/chrono.h>

#include <algorithm>

namespace standin {

using namespace qv;
using qvio::Share;
using qvio::Shared;

// The gap is part of the numbering: TroopFormed is 4, TransportArrived 6 and BuildingDone 11. The
// number goes out as the entry's template, so a new name must not shift the others.
enum LogTemplateId {
    TroopLost = 1,
    TroopDestroyed,
    RaidersDestroyed,
    TroopFormed,
    TransportArrived = 6,
    TransportReturned,
    SuppliesDropped,
    GoodNews,
    BadNews,
    BuildingDone
};

constexpr int Taxes = 200;
constexpr int Supplies = 40;
constexpr int64_t TaxEvery = 60'000, MoveEvery = 120'000; // milliseconds
constexpr int32_t MovePrice = 15;                         // crystals, for another capital

namespace {

// What the player has taken.
struct Collected {
    int64_t taxes = 0, move = 0; // until when there are no others, in milliseconds since 1970 (UTC)
    bool affair = false;
    MapObjId taxed{}; // the city of which the client knows that taxes wait there
};

}

// Turns a moment into what remains of a pause. With until 45 seconds ahead, cd is 45000 and the
// state is State_CD; with until in the past or 0, cd is 0 and the event can be triggered.
static BubbleEvent AfterPause(BubbleEvent event, int64_t until, int64_t pause)
{
    event.cd = std::max<int64_t>(until - Now(), 0);
    event.cd_max = pause;
    event.state = event.cd > 0 ? BubbleEvent::State_CD : BubbleEvent::State_Trigger;
    return event;
}

// Without until, the event can be triggered at once, whatever TaxEvery says.
static Shared<BubbleEvent> EventAt(int32_t type, const EnterAttr& object, int64_t until = 0)
{
    return Share(AfterPause({.type = type, .id = object.id, .pos = object.curpos}, until, TaxEvery));
}

// Taxes wait in the player's capital.
static std::vector<Shared<BubbleEvent>> WaitingTaxes(Player& player)
{
    Collected& taken = player.Kept<Collected>();
    // Remembered even if the city isn't found below, so that MoveTaxes doesn't begin again each
    // second.
    taken.taxed = player.side.city;
    const auto* city = player.field.Find(taken.taxed);
    if (!city) return {};
    return {EventAt(BubbleEvent::Type_Tax, city->state, taken.taxes)};
}

// It may have fallen, and whoever began without one may have it now.
static void MoveTaxes(Player& player)
{
    // Must be read before WaitingTaxes, which overwrites it with the present capital.
    const MapObjId last = player.Kept<Collected>().taxed;
    if (last == player.side.city) return;
    auto events = WaitingTaxes(player);
    // Ends the event at the former city, or else the client would go on showing taxes there. The
    // new city's event, if there is one, comes first in the same message.
    events.push_back(Share(BubbleEvent{.type = BubbleEvent::Type_Tax, .id = last, .state = BubbleEvent::State_End}));
    player.Tell<BubbleEventRes>({.bubleEventList = events});
}

// Beside the taxes, farmers wait at his foremost troop.
static std::vector<Shared<BubbleEvent>> FirstEvents(Player& player)
{
    const Battlefield& field = player.field;
    const Side& side = player.side;
    std::vector<Shared<BubbleEvent>> events = WaitingTaxes(player);
    const Unit* foremost = nullptr;
    const auto distance = [&side](const Unit& unit) { return Distance(unit.state.curpos, side.front); };
    // Takes whichever unit of his is nearest to the side's front; of two equally near ones the
    // earlier stays. Without units there is no such event.
    for (const Unit& unit : field.Units())
        if (unit.state.id.owner == side.id && (!foremost || distance(unit) < distance(*foremost))) foremost = &unit;
    if (foremost && !player.Kept<Collected>().affair)
        events.push_back(EventAt(BubbleEvent::Type_Affairs, foremost->state));
    return events;
}

static const BattleFeature events([](BattleServer& server) {
    server.On<BubbleEventReq>([](const auto& request, Player& player, Peer& client) {
        if (request.type == BubbleEvent::Type_All) client.Send<BubbleEventRes>({.bubleEventList = FirstEvents(player)});
        // Only tells the price and what is left of the pause; the move itself is asked for with
        // BubbleEventOprateReq.
        if (request.type == BubbleEvent::Type_MoveCapital)
            client.Send<BubbleEventRes>(
                {.bubleEventList = {Share(AfterPause({.type = request.type, .id = player.side.city, .price = MovePrice},
                                                     player.Kept<Collected>().move, MoveEvery))}});
    });
    // The capital can change outside these requests, so it is compared each second with the one
    // last told.
    server.EachSecond(MoveTaxes);
    // Taxes come again; also the end of a pause is told by the client.
    server.On<BubbleEventOprateReq>([&server](const auto& request, Player& player, Peer& client) {
        Collected& taken = player.Kept<Collected>();
        BubbleEventOprateRes::Data reply{.bubble = request.bubble, .expRate = 1};
        // Any other state is just a question about the pause: it gives nothing and costs nothing.
        const bool isWanted = request.bubble.state == BubbleEvent::State_Trigger;
        if (request.bubble.type == BubbleEvent::Type_Tax) {
            // The time is checked here again, whatever the client's clock says. Whoever asks too
            // early gets no goods, but still gets an answer with the rest of the pause.
            if (isWanted && taken.taxes <= Now()) {
                taken.taxes = Now() + TaxEvery;
                reply.goods = {{GT_MONEY, Taxes}};
                Give(player, {{GT_MONEY, Taxes}});
            }
            // Comes after taxes was set anew, so that after a payment the reply already holds the
            // full new pause.
            reply.bubble = AfterPause(reply.bubble, taken.taxes, TaxEvery);
        } else if (request.bubble.type == BubbleEvent::Type_MoveCapital) {
            const auto* city = player.field.Find(request.bubble.id);
            // The owner must be the role itself; a city that belongs to his alliance is not
            // enough.
            const bool isOwn = city && city->state.id.owner == player.roleId && IsCity(city->state);
            // These checks stand before Pay, so a move that is refused here costs no crystals.
            if (isWanted && (!isOwn || request.bubble.id == player.side.city || taken.move > Now()))
                return Refuse<BubbleEventOprateReq>(client, NotUsable);
            // Zero lets the request go on, as it does for a mere question about the pause.
            if (const int32_t refusal = isWanted ? Pay(player, {{GT_CRYSTAL, MovePrice}}) : 0)
                return Refuse<BubbleEventOprateReq>(client, refusal);
            if (isWanted) {
                taken.move = Now() + MoveEvery;
                player.side.city = request.bubble.id;
                server.TellRole(player);
            }
            reply.bubble.id = player.side.city; // that of the last move may have fallen since
            reply.bubble = AfterPause(reply.bubble, taken.move, MoveEvery);
        } else {
            // Any type but the two above ends here. The exchange sets affair and returns what it
            // was, so only the first request brings supplies, and later ones just learn that the
            // event is over.
            reply.bubble.state = BubbleEvent::State_End;
            if (!std::exchange(taken.affair, true)) {
                reply.goods = {{GT_STEEL, Supplies}};
                Give(player, {{GT_STEEL, Supplies}});
                Count(player, DeedKind::Collect, GT_STEEL, Supplies);
                reply._dialogue = "BUBBLE_AFFAIR";
                reply._icon = "farmer";
            }
        }
        client.Send<BubbleEventOprateRes>(reply);
    });
});

// Own kinds and alliance kinds are keys of the same map, together with the role or the alliance.
// The numbers of the two enums must stay apart, so that lists can't mix even if a role and an
// alliance had the same id.
enum EventKind : int32_t { Attacks = 1, Transports = 2, System = 4 };
enum AllianceEventKind : int32_t {
    ItsResources = 5,
    ItsTransports,
    ItsBuildings,
    ItsTroops,
    ItsAttacks,
    ItsNotices = 12
};
constexpr EventKind OwnKinds[] = {Attacks, Transports, System};

// What happened in a battle, by role or alliance, and by kind. The newest comes first.
using AllEvents = std::map<std::pair<int64_t, int32_t>, std::vector<Shared<qv::Log>>>;

using Values = std::vector<std::pair<std::string, std::string>>;

// Map units are cut down to hundreds: x 1250 and y 899 give "X12 Y8".
static std::string PlaceOf(const EnterAttr& object)
{
    return fmt::format("X{} Y{}", int(object.curpos.x / 100), int(object.curpos.y / 100));
}

// What is neither an attack nor a transport goes to the list of troops, such as the System event
// of TellFormed.
static AllianceEventKind ForAlliance(EventKind kind)
{
    return kind == Attacks ? ItsAttacks : kind == Transports ? ItsTransports : ItsTroops;
}

// Puts an event at the front of one list and drops the oldest beyond 50.
static void Keep(Battle& battle, int64_t whose, int32_t kind, const qv::Log& event)
{
    constexpr size_t Longest = 50;
    auto& events = battle.Kept<AllEvents>()[{whose, kind}];
    // Two of an alliance can have a part in it.
    if (!events.empty() && events.front()->id == event.id) return;
    events.insert(events.begin(), Share(event));
    if (events.size() > Longest) events.pop_back();
}

// The first two values say where it happened; the templates have names for the others.
static qv::Log Describe(const std::string& title, LogTemplateId id, const EnterAttr& object, Values values)
{
    // Each call takes another id. An event for several receivers must therefore be described once
    // and passed on, as TellTransport does, or Keep can't recognise it.
    qv::Log event{.id = NextLogId(),
                  ._time = fmt::format("{:%H:%M}", fmt::gmtime(Now() / 1000)),
                  ._title = title,
                  .isRead = false,
                  .template_ = id};
    // Inserted as a block at the front: x, y and {place} keep this order before the caller's
    // values.
    values.insert(
        values.begin(),
        {{"x", std::to_string(object.curpos.x)}, {"y", std::to_string(object.curpos.y)}, {"{place}", PlaceOf(object)}});
    for (const auto& [key, value] : values)
        event.paramMap.push_back(Share(LogProperty{key, value}));
    return event;
}

// Sends the event to the player and keeps it for him, then for his alliance under the alliance's
// own kind. An alliance of 0 or less means none.
static void Tell(const Player& player, EventKind kind, const qv::Log& event)
{
    player.Tell<UpdateRoleLog>({.roleId = player.roleId, .type = kind, .log = event});
    Keep(player.battle, player.roleId, kind, event);
    if (player.side.alliance > 0) Keep(player.battle, player.side.alliance, ForAlliance(kind), event);
}

void TellEvents(const Player& player)
{
    SynRoleLog::Data all{.roleId = player.roleId};
    // The lookup creates a missing list, so the client gets an entry for each own kind, even an
    // empty one.
    for (const int32_t kind : OwnKinds)
        all.logListMap[kind] =
            Share(LogList{.type = kind, .logs = player.battle.Kept<AllEvents>()[{player.roleId, kind}]});
    player.Tell<SynRoleLog>(all);
}

static const BattleFeature eventLog([](BattleServer& server) {
    // Hands over the kept lists themselves, so that a change lasts. An id doesn't tell its kind,
    // hence the search through all of them.
    static const auto each = [](const Player& player, const auto& change) {
        for (const int32_t kind : OwnKinds)
            change(player.battle.Kept<AllEvents>()[{player.roleId, kind}]);
    };
    server.On<ReadRoleLog>([](const auto& request, Player& player, Peer&) {
        each(player, [&request](auto& events) {
            const auto read = std::ranges::find(events, request.id, &qv::Log::id);
            // An id that is in none of the lists is passed over silently.
            if (read != events.end()) (*read)->isRead = true;
        });
    });
    server.On<DelRoleLogReq>([](const auto& request, Player& player, Peer& client) {
        each(player, [&request](auto& events) {
            // Only the player's own lists are thinned out; his alliance keeps its entries.
            std::erase_if(events, [&request](const auto& event) {
                return std::ranges::find(request.ids, event->id) != request.ids.end();
            });
        });
        client.Send<DelRoleLogRes>({.ids = request.ids});
    });
    server.On<GangLogListReq>([&server](const auto& request, Player& player, Peer& client) {
        // Notices come from the alliance's record in the world, other types from this battle.
        // Without an alliance own is null, and the battle's list is used.
        const Alliance* own = request.type == ItsNotices ? server.world.alliances.Of(player.roleId) : nullptr;
        client.Send<GangLogListRes>(
            {.gangId = request.gangId,
             .type = request.type,
             .logs = own ? AllianceRecord::Of(server.world, *own).Notices()
                         : player.battle.Kept<AllEvents>()[{player.side.alliance, request.type}]});
    });
});

void TellFormed(const Player& player, const EnterAttr& troop)
{
    Tell(player, System, Describe("##LOG_FORMED", TroopFormed, troop, {{"{troop}", troop._name}}));
}

// Only stored for the owner's alliance: no player is sent a message here. An owner without an
// alliance gets no entry.
void TellBuilding(Battle& battle, const EnterAttr& building, bool isNew)
{
    const Side& owner = battle.field.Sides().at(building.id.owner);
    if (owner.alliance <= 0) return;
    Keep(battle, owner.alliance, ItsBuildings,
         Describe(isNew ? "##PUSH_MSG_TITLE_BUILD_COMPLETE" : "##PUSH_MSG_TITLE_BUILD_LEVEL_UP", BuildingDone, building,
                  {{"{building}", building._name}, {"{owner}", owner.name}}));
}

// What is said in one line.
static void Tell(const Player& player, LogTemplateId id, const std::string& text, const EnterAttr& object)
{
    Tell(player, Attacks, Describe(text, id, object, {{"{text}", text}}));
}

// The conqueror is tested first and gets good news; players whose side holds the loser's cities
// get bad news, and others hear nothing.
void TellCapture(const Battle& battle, int64_t by, const EnterAttr& lost)
{
    const std::string text = TextAbout(battle.field.Sides().at(by).name, "##LOG_CAPTURED", lost._name);
    for (const auto& [id, player] : battle.players)
        if (id == by || player.side.Holds(lost.id.owner)) Tell(player, id == by ? GoodNews : BadNews, text, lost);
}

// Every player hears of it. With 5 hit, 3 of them troops, the text gets "3" and "2". The first one
// hit gives the place, and an empty list falls back on a default object.
void TellStrike(const Battle& battle, const std::vector<EnterAttr>& hit)
{
    const auto troops = std::ranges::count_if(hit, IsTroop);
    const std::string text =
        TextAbout(std::to_string(troops), "##LOG_STRIKE", std::to_string(std::ssize(hit) - troops));
    for (const auto& [id, player] : battle.players)
        Tell(player, BadNews, text, hit.empty() ? EnterAttr() : hit.front());
}

// Writes id and count with a bar after each, the last one too: 30 of goods 1001 become "1001|30|".
static std::string ListOf(const Purse::Goods& load)
{
    std::string list;
    for (const auto& [id, count] : load)
        list += fmt::format("{}|{}|", id, count);
    return list;
}

void TellDrop(const Player& player, const EnterAttr& from, const EnterAttr& to, const Purse::Goods& load,
              int32_t troops)
{
    Tell(player, Transports,
         Describe("##LOG_DROPPED", SuppliesDropped, to,
                  {{"{from}", from._name},
                   {"{to}", to._name},
                   {"{troops}", std::to_string(troops)},
                   {"{load}", ListOf(load)}}));
}

void TellTransport(const Player& player, const EnterAttr& from, const EnterAttr& to, const Purse::Goods& load,
                   bool hasArrived)
{
    // Described once, so that sender, receiver and alliance share one id. If both players are in
    // one alliance, its list of transports takes the event only once.
    const qv::Log event = Describe(hasArrived ? "##PUSH_MSG_TITLE_TRANSPORT_COMPLETE" : "##LOG_TRANSPORT_BACK",
                                   hasArrived ? TransportArrived : TransportReturned, to,
                                   {{"{from}", from._name}, {"{to}", to._name}, {"{load}", ListOf(load)}});
    Tell(player, Transports, event);
    // What its cities were given, and what came from there.
    if (hasArrived && from.id.isGang() != to.id.isGang())
        Keep(player.battle, from.id.isGang() ? from.id.owner : to.id.owner, ItsResources, event);
    const auto& players = player.battle.players;
    // Nobody else hears of a transport that came back. The comparison of addresses below keeps a
    // player who supplies his own city from being told twice.
    const auto receiver = hasArrived ? players.find(to.id.owner) : players.end();
    if (receiver != players.end() && &receiver->second != &player) Tell(receiver->second, Transports, event);
}

// A unit has been destroyed: he who did it and he who had it hear of it.
void BattleServer::Report(Battle& battle, int64_t by, const EnterAttr& lost)
{
    // The weapon's name goes before the unit's own, which serves if the table has no such weapon.
    const auto* weapon = weapons.Get(lost.objAttr.weaType);
    const std::string troop = weapon ? weapon->_name : lost._name;
    // A loser that isn't among the players, such as raiders, is passed over, but the winner's part
    // below still runs.
    if (const auto loser = battle.players.find(lost.id.owner); loser != battle.players.end()) {
        Count(loser->second, DeedKind::LostArmy);
        Tell(loser->second, Attacks,
             Describe(TextAbout(troop, "##LOG_LOST_TROOP"), TroopLost, lost,
                      {{"{troop}", troop}, {"{by}", battle.field.Sides().at(by).name}}));
    }
    const auto winner = battle.players.find(by);
    // Nothing is earned if the destroyer is no player, or if he destroyed what was his own.
    if (winner == battle.players.end() || by == lost.id.owner) return;
    Player& player = winner->second;
    Count(player, DeedKind::KillArmy);
    Count(player, DeedKind::KillWeaponId, lost.objAttr.weaType);
    // Counts as defence if the beaten unit lay within the view radius of a city that the winner's
    // alliance itself owns. A member's own city doesn't count, as its owner is a role.
    const bool isDefence = std::ranges::any_of(battle.field.Units(), [&](const Unit& unit) {
        return IsCity(unit.state) && MapObjId::isGang(unit.state.id.owner) &&
               unit.state.id.owner == player.side.alliance &&
               Distance(unit.state.curpos, lost.curpos) < unit.state.objAttr.viewRadius;
    });
    if (isDefence) Count(player, DeedKind::ProtectDistrictShare);
    GainExperience(player);
    // The callbacks run after counting and experience, so they find this victory already included.
    for (const auto& call : onVictory)
        call(player, lost);
    Tell(player, Attacks,
         Describe(TextAbout(troop, "##LOG_WON_TROOP"),
                  MapObjId::isNpc(lost.id.owner) ? RaidersDestroyed : TroopDestroyed, lost,
                  {{"{beaten}", fmt::format("{}|{}|{}", troop, lost._pName, PlaceOf(lost))},
                   {"{spoils}", fmt::format("{}|{}", int{GT_MONEY}, Bounty)}}));
}

}
