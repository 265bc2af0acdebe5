/*
 * Plays short battles against the simulation and checks where troops end up, which states they are
 * in and which messages the players get. A test drops or orders units through the parts of a
 * Battlefield, lets time run in discrete steps, and then looks units up again by id, since they
 * can die or change owner meanwhile. The weapon table has deliberately plain numbers, so that
 * distances and durations can be worked out by hand. Messages go to a Screen, which decodes and
 * stores them by type until a test takes them; tests open a view with Show before they expect news
 * from it. Tests that need other weapons, several players or a map with water build a Battlefield
 * of their own beside the one in the fixture.
 */
#include "standin/battle/field/Battlefield.h"

#include "config/tables/map.h"
#include "protocol/codec/Registry.h"
#include "protocol/messages/client/attack.h"
#include "protocol/messages/client/change.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/territory.h"
#include "protocol/messages/client/view.h"

#include <gmock/gmock.h>

#include <cmath>
#include <map>

using namespace qv;
using standin::Forces;
using standin::Ground;
using standin::Marches;
using standin::Side;
using standin::Unit;
using testing::SizeIs;

namespace {

constexpr int64_t Player = 7;
constexpr int ScoutCar = 1002, Engineers = 1006, Fighter = 1101, Bomber = 1102, Transport = 1103, Warship = 1201,
              Carrier = 1203;
// Goes into every row as loadFactor; the carrier test sends two companies more than this and
// expects them to stay ashore.
constexpr int RoomAboard = 6;
// The order counts: MakeWeapons changes the third entry (1003) and the last one (2005) by their
// position, so new ids belong in between.
constexpr int Weapons[] = {1001, 1002, 1003, 1004, 1005, Engineers, Fighter, Bomber, Transport, Warship, Carrier, 2005};

// Gives all weapons the same values apart from the army type, then makes two exceptions. With a
// moveSpeed of 10 a unit covers 10 in a second, or 2 in a step of 0.2 s, and most waiting times in
// the tests are derived from that. Changing a number here shifts the expected distances further
// down.
TCombatWeaponInfo MakeWeapons()
{
    TCombatWeaponInfo table;
    for (const int id : Weapons)
        table._data.push_back({.id = id,
                               .armyType = id == Warship     ? 202
                                           : id == ScoutCar  ? 9
                                           : id == Carrier   ? 201
                                           : id == Transport ? 102
                                           : id == Fighter   ? 101
                                           : id == Bomber    ? 103
                                                             : 0,
                               .loadFactor = RoomAboard,
                               .viewRadius = 60,
                               .awareRadius = 30,
                               .hpFactor = 100,
                               .infantryFactor = 8,
                               .airFactor = 8,
                               .attackRange = 20,
                               .moveSpeed = 10,
                               .bulletFactor = 1,
                               .maxBullet = 10,
                               .morale = 100});
    // Slower than the rest, so that an army that marches together shows a pace of 4 instead of 10.
    table._data[2].moveSpeed = 4;
    // Without an airFactor this weapon can't hurt planes, which the test of fighting strength
    // checks with a Fighter.
    table._data[2].airFactor = 0;
    // The last row is 2005, which the tests use as a building; it stays where it is put.
    table._data.back().moveSpeed = 0;
    // The addresses of the rows are handed over here, so this has to wait until _data has stopped
    // growing: another push_back could move the rows.
    for (const auto& row : table._data)
        table._map.insert(row.id, &row);
    return table;
}

// To those who shoot at them, all but planes are infantry.
TCombatArmyType MakeKinds()
{
    // The types that MakeWeapons gives to planes (101, 102 and 103) get a defenceType of their
    // own, which decides whether infantryFactor or airFactor counts against them. 207 is in no row
    // there, but the submarine test switches a ship to it.
    TCombatArmyType table;
    for (const int type : {0, 9, 202, 207})
        table.armyTypeMap[type] = {.defenceType = 1};
    for (const int type : {101, 102, 103})
        table.armyTypeMap[type] = {.defenceType = 5};
    return table;
}

// From the south on: meadows, water and bridges.
MapDataSet MakeMap(std::initializer_list<std::string> rows)
{
    MapDataSet map;
    // The width is taken from the number of rows, so a map has to be square; both maps here have 9
    // rows of 9 letters.
    map._map._width = static_cast<int32_t>(rows.size());
    for (const std::string& row : rows)
        for (const char letter : row)
            map._map._cells.push_back({._mid = uint8_t(letter == '.' ? 1 : letter == '=' ? 4 : 5)});
    return map;
}

// The client, which keeps what it was told.
class Screen : public standin::Peer {
public:
    using Peer::Send;
    // Decodes the body with the prototype registered for pid, so tests can read fields instead of
    // bytes. The pid has to be known to ProtocolConfig, because item is used right away. Messages
    // of one type stay in the order in which they came.
    void Send(int32_t pid, qvio::ByteView body) override
    {
        const auto* item = qvio::ProtocolConfig::Find(pid);
        const qvio::Body message(*item->_p, item->_p->make(false));
        qvio::OctetsStream os(body);
        item->_p->unmarshal(message.Get(), os);
        told[pid].push_back(message);
    }
    // The delay is ignored: a test finds the message at once and need not wait for it.
    void SendAfter(double, int32_t pid, qvio::Octets body) override { Send(pid, body.View()); }
    void Close() override {}

    // Hands out all messages of one type and forgets them, so the next call returns just what has
    // come since. It returns an empty list if nothing has come; callers that use front, back or an
    // index rely on at least one message.
    template <class Message>
    std::vector<qvio::Shared<typename Message::Data>> Take()
    {
        std::vector<qvio::Shared<typename Message::Data>> all;
        // The exchange leaves an empty list behind and keeps the old one alive for the loop.
        for (const auto& body : std::exchange(told[Message::PROTOCOL_TYPE], {}))
            all.push_back(body.template As<Message>());
        return all;
    }

private:
    // By protocol number, each list in order of arrival.
    std::map<int32_t, std::vector<qvio::Body>> told;
};

// Sets up two cities a thousand apart: Ann settles in one, the other belongs to the enemy nobody
// plays. The members depend on their order: the tables come before the field that is built from
// them, and ann refers to a side that lives inside the field. The constructor settles her only
// after all that exists.
class BattlefieldTest : public testing::Test {
protected:
    // The 0 leaves it open on which side she begins; other tests pass the number of a side
    // instead.
    BattlefieldTest() { field.settlers.Settle(ann, 0); }

    void Show(const Vector2D& corner, const Vector2D& size)
    {
        field.sight.Show(ann, screen, {.bottomLeft = corner, .viewSize = size});
    }
    // Runs five steps of 0.2 s for a second, so Pass(3) means 15 steps. Orders, fights and
    // arrivals are handled step by step, and one long step would not be the same as many short
    // ones. Some tests with a battlefield of their own do take long steps on purpose.
    void Pass(int seconds)
    {
        for (int i = 0; i < seconds * 5; ++i)
            field.Pass(0.2f);
    }
    // Relies on a new unit being the last in Units(), so the id has to be read before anything
    // else is added.
    MapObjId Drop(Side& side, int32_t weapon, const Vector2D& place)
    {
        field.Drop(side, weapon, place);
        return field.Units().back().state.id;
    }
    // The unit has to be there still; tests in which it may have died check Find first.
    bool IsIn(const MapObjId& id, int32_t state) { return standin::Has(field.Find(id)->state, state); }
    static float Distance(const Vector2D& a, const Vector2D& b) { return std::hypot(a.x - b.x, a.y - b.y); }
    // This refers to the unit's own position: it changes as the unit moves and is gone when the
    // unit is. Whoever compares before and after has to keep a copy.
    const Vector2D& PositionOf(const MapObjId& id) { return field.Find(id)->state.curpos; }

    const std::shared_ptr<Screen> screen = std::make_shared<Screen>();
    const TCombatWeaponInfo weapons = MakeWeapons();
    const TCombatArmyType kinds = MakeKinds();
    // A place consists of its number, its side, its position and a flag. Settle takes the side,
    // and lists of holders and owners go by the number.
    standin::Battlefield field{Ground({{1, 1, {100, 100}, true}, {2, 2, {1100, 100}, true}}), weapons, kinds};
    Side& ann = field.Join(Player, "Ann");
    // These instance numbers are the ones that settling hands out, counted for each owner, so they
    // depend on the order in which a new side gets its units.
    const MapObjId tank{Player, 13}, city{Player, 1}, enemy{Forces::Enemy, 2};
};

}

TEST_F(BattlefieldTest, TroopsGoWhereTheyAreSent)
{
    Show({0, 0}, {2000, 2000});
    const Vector2D start = PositionOf(tank), goal{start.x, start.y + 50};
    field.marches.Order(ann, tank, {.despos = goal});
    Pass(3);
    // Three seconds at 10 a second make 30 of the 50; the next three are more than enough for the
    // remaining 20.
    EXPECT_NEAR(Distance(PositionOf(tank), start), 30, 0.1);
    Pass(3);
    EXPECT_LT(Distance(PositionOf(tank), goal), 0.1);
    const auto ends = screen->Take<MoveStopBroadcast>();
    EXPECT_TRUE(std::ranges::any_of(ends, [&](const auto& end) { return end->id == tank; }));

    // A city can't move, the second belongs to somebody else and the third doesn't exist. None may
    // get a way to go, and the order for a missing unit must do no harm, so the check allows for
    // Find returning nothing.
    for (const MapObjId& id : {city, enemy, MapObjId{Player, 99}}) {
        field.marches.Order(ann, id, {});
        EXPECT_FALSE(field.Find(id) && !field.Find(id)->state.destList.empty()) << id.owner << " " << id.instance;
    }
}

TEST_F(BattlefieldTest, OrdersWaitForTheirTurn)
{
    Show({0, 0}, {2000, 2000});
    const Vector2D start = PositionOf(tank), there{start.x, start.y + 20}, back{start.x, start.y + 5};
    field.marches.Order(ann, tank, {.despos = there});
    // The last argument lines an order up behind the current one instead of replacing it. Both of
    // these wait behind the march to there.
    for (int i = 0; i < 2; i++)
        field.marches.Order(ann, tank, {.despos = {0, 0}}, true);
    // Takes away what waits but not the march under way, so together with the next order the list
    // has two entries and not four.
    field.marches.DropWaiting(ann, tank);
    field.marches.Order(ann, tank, {.despos = back}, true);
    EXPECT_THAT(screen->Take<AddExecuteListRep>().back()->eventList, SizeIs(2));
    // The 20 to the first goal take two seconds, and in the third the tank is already on its way
    // back, about 10 from the start. That leaves one order in the list.
    Pass(3);
    EXPECT_LT(PositionOf(tank).y, there.y);
    EXPECT_THAT(screen->Take<AddExecuteListRep>().back()->eventList, SizeIs(1));
    Pass(3);
    EXPECT_LT(Distance(PositionOf(tank), back), 0.1);
    EXPECT_THAT(screen->Take<AddExecuteListRep>().back()->eventList, SizeIs(0));
}

TEST_F(BattlefieldTest, WhoeverIsCarriedComesOutWhereItIsOrdered)
{
    const Vector2D start{700, 370}, there{start.x, start.y + 30};
    field.Drop(ann, Transport, start);
    const MapObjId plane = field.Units().back().state.id;
    const MapObjId company = field.bases.PutInto(ann, 1001, 1, plane).state.id;
    // For a transport this behaviour means to fly to the place and let everybody out there. Nobody
    // may leave before, hence the check without any time passing.
    field.behaviours.Begin(ann, plane, MapObjState::SpecialBehavior1, there);
    EXPECT_THAT(field.bases.In(plane), SizeIs(1));
    // The flight takes three seconds for 30; the other two leave time for getting out.
    Pass(5);
    EXPECT_THAT(field.bases.In(plane), SizeIs(0));
    EXPECT_LT(Distance(PositionOf(company), there), 0.1);
}

TEST_F(BattlefieldTest, SoldiersBoardOnlyAShipThatIsStillThere)
{
    const Vector2D shore = PositionOf(tank), bay{shore.x, shore.y + 300};
    const MapObjId ship = Drop(ann, Warship, bay);
    // First the ship stays in the bay, then it leaves as the company sets out.
    for (const float away : {0.f, 1000.f}) {
        const MapObjId company = Drop(ann, 1001, shore);
        field.marches.GoTo(ann, company, Marches::Enter, ship);
        field.marches.Order(ann, ship, {.despos = {bay.x, bay.y + away}});
        // The company needs 30 seconds for the 300 to the bay. In the second round the ship is as
        // fast and has by then gone just as far, so there is nothing to board where it lay.
        Pass(31);
        EXPECT_EQ(field.Find(company)->house.has_value(), away == 0) << away;
    }
}

TEST_F(BattlefieldTest, ADeathCountsOnceAndTakesAllAboardAlong)
{
    int losses = 0;
    field.fights.onLoss = [&](int64_t, const EnterAttr&) { losses++; };
    // The company sits inside the enemy unit, so it is not hit itself and can only be lost along
    // with what carries it.
    const MapObjId company = field.bases.PutInto(field.Join(Forces::Enemy, ""), 1001, 1, enemy).state.id;
    for (int bombs = 0; bombs < 2; bombs++)
        field.fights.Bombard(ann, Vector2D(PositionOf(enemy)), 1, 10000);
    EXPECT_EQ(losses, 1);
    // The beaten unit and its passenger are cleared away when time goes on, not within Bombard.
    field.Pass(0.2f);
    EXPECT_FALSE(field.Find(company));
}

TEST_F(BattlefieldTest, ALittleMoreDefenceTellsInTheEnd)
{
    const auto left = [&](float defence) {
        // Improve changes the values of a whole kind of weapon for that side; Renew then brings
        // the one unit into line with them. The second round starts with the enemy that the first
        // has worn down, so the comparison also needs Renew to restore its health.
        field.Improve(field.Join(Forces::Enemy, ""), field.Find(enemy)->state.objAttr.weaType, {.defence = defence});
        field.Renew(enemy);
        // A defence of 1.02 spares a small fraction of a point for each blow of 1, while curHp is
        // a whole number. If every blow were rounded on its own, the gain would be lost; it shows
        // after 90 blows because fractions add up.
        for (int blow = 0; blow < 90; blow++)
            field.fights.Bombard(ann, Vector2D(PositionOf(enemy)), 1, 1);
        return field.Find(enemy)->state.objAttr.curHp;
    };
    const int32_t usual = left(1);
    EXPECT_GT(left(1.02F), usual);
}

TEST_F(BattlefieldTest, AnAttackEndsWithADeath)
{
    Show({0, 0}, {2000, 2000});
    field.marches.Order(ann, tank, {.targetId = enemy});
    // Counted before any blow falls, so that the difference at the end is the number of units
    // lost.
    const size_t before = field.Units().size();
    Pass(120);
    EXPECT_TRUE(!field.Find(enemy) || !field.Find(tank));
    int deaths = 0;
    for (const auto& blow : screen->Take<MapAttackResult>()) {
        EXPECT_GE(blow->defenderInfo.curHp, 0);
        // A death is a blow that leaves 0. The sum has to match the units that are gone: a second
        // blow reported against the same dead unit would make it too large, a unit that vanishes
        // without a blow too small.
        deaths += blow->defenderInfo.curHp == 0;
    }
    EXPECT_EQ(deaths, static_cast<int>(before - field.Units().size()));
    EXPECT_TRUE(field.Find(city));
    EXPECT_THAT(screen->Take<DelMapObject>(), testing::Not(testing::IsEmpty())) << "wrecks go";
}

TEST_F(BattlefieldTest, TroopsFightAsWellAsTheyAreAndWithWhatHelps)
{
    constexpr int Tank = 1003, Infantry = 1001;
    const auto hurt = [this](const MapObjId& id) { field.bases.Hurt(id, 0.5f); };
    // Takes away as much morale as MakeWeapons gives.
    const auto tire = [this](const MapObjId& id) { field.bases.Encourage(id, -100); };
    const auto disarm = [this](const MapObjId& id) { field.marches.Supply(id, {}); };
    Vector2D place{500, 3000};
    // Of a foe, after one blow.
    const auto left = [&](const std::function<void(const MapObjId&)>& prepare, int foe) {
        // Each round takes place 300 further on, far beyond the awareRadius of 30, so that
        // survivors of earlier rounds don't join in.
        place.y += 300;
        field.Drop(ann, Tank, place);
        prepare(field.Units().back().state.id);
        field.Drop(field.Join(Forces::Enemy, ""), foe, {place.x + 10, place.y});
        const MapObjId hit = field.Units().back().state.id;
        // Seven steps are 1.4 seconds.
        for (int step = 0; step < 7; step++)
            field.Pass(0.2f);
        const auto& state = field.Find(hit)->state.objAttr;
        // A share and not points, so that different foes can be compared.
        return float(state.curHp) / float(state.maxHp);
    };
    const auto whole = [](const MapObjId&) {};
    const float usual = left(whole, Infantry);
    // The first entry states the type of the whole list. Lambdas have types of their own, and the
    // braces let the other two convert to it.
    for (const auto& weaken : {std::function<void(const MapObjId&)>(hurt), {tire}, {disarm}}) {
        const float now = left(weaken, Infantry);
        EXPECT_GT(now, usual);
        // Weakened troops still do some harm; none of the three reasons may disarm them
        // completely.
        EXPECT_LT(now, 1);
    }
    EXPECT_EQ(left(whole, Fighter), 1) << "it can't reach planes";
}

TEST_F(BattlefieldTest, PlayersHearThatAnotherOrderEndsAMarchInHaste)
{
    Show({0, 0}, {2000, 2000});
    field.Drop(ann, Transport, {200, 300});
    const MapObjId plane = field.Units().back().state.id;
    // Kept outside of hear, because without a new message the players go on believing what they
    // heard last. So the check at the end fails if the haste ends quietly on the server.
    bool isInHaste = false; // as they know it
    const auto hear = [&] {
        for (const auto& change : screen->Take<NotifyChange>())
            isInHaste = standin::Has(change->mapObj, MapObjState::SpecialBehavior1);
        return isInHaste;
    };
    field.marches.Order(ann, plane, {.eventType = Marches::Move, .despos = {900, 300}});
    // Comes after the order, since it speeds up a march that is already under way.
    field.behaviours.Hurry(ann, plane);
    EXPECT_TRUE(hear());
    field.marches.Order(ann, plane, {.eventType = Marches::Move, .despos = {900, 900}});
    EXPECT_FALSE(hear());
}

TEST_F(BattlefieldTest, PlayersHearThatATransportDropsSuppliesUntilItIsThere)
{
    const MapObjId plane = Drop(ann, Transport, {200, 300});
    // The view is small and leaves out the city at 100, 100, so the changes counted below are
    // those of the plane.
    Show({150, 250}, {100, 100});
    field.marches.Order(ann, plane, {.eventType = Marches::Move, .despos = {230, 300}});
    // The plane needs three of the five seconds for its 30, so it has arrived and gone idle.
    Pass(5);
    const auto changes = screen->Take<NotifyChange>();
    ASSERT_THAT(changes, SizeIs(2));
    // States are numbers of bits: on its way the plane has two of them set at once. When it
    // arrives, a single change clears both and sets IDLE.
    EXPECT_EQ(changes[0]->mapObj.objAttr.curState.value, 1 << MapObjState::MOVE | 1 << MapObjState::Supplying);
    EXPECT_EQ(changes[1]->mapObj.objAttr.curState.value, 1 << MapObjState::IDLE);
}

TEST_F(BattlefieldTest, AMarchInHasteIsFaster)
{
    // Each run starts where the last one ended and goes for 300, so the tank never arrives within
    // its two seconds and the distance tells its speed.
    const auto go = [this](bool isInHaste) {
        const Vector2D start = PositionOf(tank);
        field.marches.Order(ann, tank, {.eventType = Marches::Move, .despos = {start.x, start.y + 300}});
        if (isInHaste) field.behaviours.Hurry(ann, tank);
        Pass(2);
        return Distance(PositionOf(tank), start);
    };
    const float usual = go(false);
    EXPECT_GT(go(true), usual * 1.2f);
    // The new order began a march of its own, and the haste of the one before must not carry over.
    EXPECT_NEAR(go(false), usual, 0.1) << "as long as it lasts";
}

TEST_F(BattlefieldTest, AnArmyArrivesTogether)
{
    field.works.Construct(ann, Fighter, PositionOf(tank), {});
    // Time for the fighter to be built; it then stands near the tank, where the search below looks
    // for it.
    Pass(20);
    // Expects to find such a unit, as the result is used without a check against the end.
    const auto near = [this](int weapon) {
        return std::ranges::find_if(field.Units(),
                                    [&](const Unit& unit) {
                                        return unit.state.objAttr.weaType == weapon &&
                                               Distance(unit.state.curpos, PositionOf(tank)) < 60;
                                    })
            ->state.id;
    };
    const MapObjId army[] = {tank, near(1003), near(Fighter)};
    const Vector2D there{PositionOf(tank).x, PositionOf(tank).y + 300};
    // An army attacks once a mere place and once the enemy's city; both have to keep it together.
    for (const MapObjId& target : {MapObjId(), MapObjId{Forces::Enemy, 1}}) {
        std::vector<Vector2D> begin;
        for (const MapObjId& id : army) {
            begin.push_back(PositionOf(id));
            field.marches.Order(ann, id, {.eventType = Marches::Attack, .despos = there, .targetId = target});
        }
        Pass(5);
        for (size_t i = 0; i < std::size(army); i++)
            EXPECT_NEAR(Distance(PositionOf(army[i]), begin[i]), 20, 0.1) << i;
    }
    field.marches.Stop(ann, tank);
    // Once it no longer marches with the others, the tank gets its own speed back.
    EXPECT_EQ(field.Find(tank)->state.objAttr.speed, 10);
}

TEST_F(BattlefieldTest, WhoeverIsRefuelledOnHisWayGoesOnAsFastAsUsual)
{
    TCombatWeaponInfo cars = MakeWeapons();
    CombatWeaponInfo& tanks = *std::ranges::find(cars._data, 1003, &CombatWeaponInfo::id);
    // MakeWeapons leaves the fuel values out; here tanks need fuel and hold 5 of it. Both are set
    // before the battlefield is built from the table.
    tanks.fuelFactor = 1;
    tanks.maxFuel = 5;
    standin::Battlefield road{Ground({{1, 1, {100, 100}, true}}), cars, kinds};
    Side& side = road.Join(Player, "Ann");
    std::vector<MapObjId> column;
    for (const float aside : {0.f, 30.f}) {
        road.Drop(side, 1003, {500 + aside, 500});
        column.push_back(road.Units().back().state.id);
    }
    const auto speedOf = [&](const MapObjId& id) { return road.Find(id)->state.objAttr.speed; };
    const float usual = speedOf(column[0]);
    for (const int32_t order : {Marches::Move, Marches::Attack}) {
        // Empties the tank of the first one before the orders, so the pace of the army is worked
        // out with one straggler in it.
        road.marches.Supply(column[0], {});
        for (const MapObjId& id : column)
            road.marches.Order(side, id, {.eventType = order, .despos = {500, 900}});
        EXPECT_LT(speedOf(column[0]), usual);
        // In a plain move the second is not held up, so its speed has to be the usual one. In an
        // attack it has to differ, since the army goes at the pace of its slowest.
        EXPECT_EQ(speedOf(column[1]) == usual, order == Marches::Move) << "an attack waits for the last";
        road.Pass(1);
        // The fuel comes in the middle of the march and no new order is given, so the supply
        // itself has to set a new pace for the whole army.
        road.marches.Supply(column[0], {.fuel = 5});
        for (const MapObjId& id : column)
            EXPECT_EQ(speedOf(id), usual) << order;
    }
}

TEST_F(BattlefieldTest, ABuildingFiresNoMoreOnceItsFoeHasLeft)
{
    Side& foes = field.Join(Forces::Enemy, "");
    // The intruder is 10 away, within the attackRange of 20.
    const MapObjId fort = Drop(ann, 2005, {600, 400}), intruder = Drop(foes, Fighter, {610, 400});
    Pass(1);
    EXPECT_TRUE(IsIn(fort, MapObjState::ATTACK));
    field.marches.Order(foes, intruder, {.despos = {600, 900}});
    // After five seconds the fighter is about 50 away and out of reach.
    Pass(5);
    // It has to have survived, or else the silence of the fort would only show that its foe is
    // dead.
    ASSERT_TRUE(field.Find(intruder));
    EXPECT_FALSE(IsIn(fort, MapObjState::ATTACK));
}

TEST_F(BattlefieldTest, WhoeverGuardsAPlaceStaysThereUntilHeIsToldSomethingElse)
{
    constexpr int Infantry = 1001;
    const Vector2D post{600, 400};
    Side& foes = field.Join(Forces::Enemy, "");
    // Sends a foe past the post at a distance of 10, lets the guard shoot, then takes the foe away
    // and gives the guard five seconds to return.
    const auto seesOnePass = [&](const MapObjId& guard) {
        const MapObjId foe = Drop(foes, Infantry, {610, 390});
        field.marches.Order(foes, foe, {.despos = {610, 480}});
        Pass(1);
        EXPECT_TRUE(IsIn(guard, MapObjState::ATTACK));
        Pass(10);
        EXPECT_LT(field.Find(foe)->state.objAttr.curHp, 100);
        field.marches.Disband(foes, foe);
        Pass(5);
    };
    const struct {
        const char* name;
        int weapon;
        bool digsIn;
    } cases[] = {{"holds", Infantry, false}, {"digs in", Infantry, true}, {"comes back", Fighter, true}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        // The guard begins 10 south of its post, so it has to go there first.
        const MapObjId guard = Drop(ann, each.weapon, {600, 390});
        if (each.digsIn)
            field.behaviours.Begin(ann, guard, MapObjState::SpecialBehavior1, post);
        else
            field.marches.Order(ann, guard, {.eventType = Marches::Hold, .despos = post});
        Pass(5);
        seesOnePass(guard);
        // Compared exactly: the guard has to be back on the spot and not just near it.
        EXPECT_EQ(PositionOf(guard), post);
        EXPECT_EQ(IsIn(guard, MapObjState::SpecialBehavior1), each.digsIn);
        // With its order gone the guard has no post to return to, so the next foe draws it away.
        field.marches.Stop(ann, guard);
        seesOnePass(guard);
        EXPECT_NE(PositionOf(guard), post);
        // Otherwise this guard would fight along in the next case.
        field.marches.Disband(ann, guard);
        Pass(1);
    }
}

TEST_F(BattlefieldTest, WhoeverHidesInTheWoodsIsNotFoundUntilHeLeavesThem)
{
    const MapObjId car = Drop(ann, ScoutCar, {600, 400});
    field.behaviours.Begin(ann, car, MapObjState::SpecialBehavior1, {});
    // Hiding takes a while, so the patrol arrives only after the car has vanished.
    Pass(4);
    Side& foes = field.Join(Forces::Enemy, "");
    const MapObjId patrol = Drop(foes, 1001, {610, 400});
    // Even an order to attack the car by its id must not give it away, although the two are only
    // 10 apart.
    field.marches.Order(foes, patrol, {.targetId = car});
    Pass(5);
    EXPECT_FALSE(IsIn(car, MapObjState::ATTACK));
    EXPECT_FALSE(IsIn(patrol, MapObjState::ATTACK));
    // From here on nothing but the hiding has changed, so the fight that follows proves that
    // hiding alone had prevented it.
    field.behaviours.End(ann, car);
    Pass(5);
    EXPECT_TRUE(IsIn(car, MapObjState::ATTACK));
    EXPECT_TRUE(IsIn(patrol, MapObjState::ATTACK));
}

TEST_F(BattlefieldTest, WhoeverScansFindsThoseWhoHide)
{
    Side& foes = field.Join(Forces::Enemy, "");
    // One hides 40 away from the scouts and the other 140; scanning reaches the first but not the
    // second.
    const MapObjId near = Drop(foes, ScoutCar, {600, 440}), far = Drop(foes, ScoutCar, {600, 540}),
                   car = Drop(ann, ScoutCar, {600, 400});
    for (const MapObjId& each : {near, far})
        field.behaviours.Begin(foes, each, MapObjState::SpecialBehavior1, {});
    Pass(4);
    field.behaviours.Begin(ann, car, MapObjState::SpecialBehavior2, {});
    // A scan takes time, too; its result is there after these seconds.
    Pass(7);
    EXPECT_FALSE(IsIn(near, MapObjState::SpecialBehavior1));
    EXPECT_TRUE(IsIn(far, MapObjState::SpecialBehavior1));
}

TEST_F(BattlefieldTest, WhoeverMarchesAwayIsHitByWhoIsFaster)
{
    constexpr int Infantry = 1001, Tank = 1003; // slow
    Side& foes = field.Join(Forces::Enemy, "");
    const struct {
        int hunter;
        float speed; // of both, and as usual
    } cases[] = {{Infantry, 1}, {Fighter, 4}};
    // Every pair gets a strip of its own, 300 from the last, so that they don't meet.
    for (float x = 600; const auto& [hunter, speed] : cases) {
        x += 300;
        field.Improve(ann, hunter, {.speed = speed});
        field.Improve(foes, Tank, {.speed = speed});
        // The hunter starts 40 behind. At the usual speeds, 10 against 4, it comes within its
        // range of 20 after some 3.4 seconds and has more than eight left to fire. The second case
        // repeats this with faster troops, which cover more ground in a step.
        const MapObjId prey = Drop(foes, Tank, {x, 1000}), id = Drop(ann, hunter, {x, 960});
        field.marches.Order(foes, prey, {.eventType = Marches::Move, .despos = {x, 9000}});
        field.marches.GoTo(ann, id, Marches::Attack, prey);
        Pass(12);
        EXPECT_TRUE(!field.Find(prey) || field.Find(prey)->state.objAttr.curHp < 50) << hunter;
    }
}

TEST_F(BattlefieldTest, WhoAttacksACityDealsWithItsDefendersFirst)
{
    Show({0, 0}, {2000, 2000});
    field.marches.Order(ann, tank, {.eventType = Marches::Attack, .targetId = {Forces::Enemy, 1}});
    // The march may take long, but the loop stops early if the tank falls.
    for (int i = 0; i < 150 && field.Find(tank); i++)
        Pass(1);
    const auto attacks = screen->Take<MapStartAttack>();
    // Attacks are in the order in which they began, so this is the first one by the tank itself
    // and not by others who fight nearby.
    const auto first =
        std::ranges::find_if(attacks, [&](const auto& each) { return each->fightAttrObj.attackerId == tank; });
    ASSERT_NE(first, attacks.end());
    EXPECT_NE((*first)->fightAttrObj.defenderId, (MapObjId{Forces::Enemy, 1}));
}

TEST_F(BattlefieldTest, AFastPlaneThatMeetsADefenderStillGoesOnToItsTarget)
{
    constexpr int Infantry = 1001;
    Side& foes = field.Join(Forces::Enemy, "");
    // The defender stands 25 beside the way: too far for a range of 20, but within the awareRadius
    // of 30. So the plane has to turn aside for it and afterwards find back to its target.
    const MapObjId plane = Drop(ann, Fighter, {600, 400}), defender = Drop(foes, Infantry, {625, 500}),
                   fort = Drop(foes, 2005, {600, 700});
    // Nearly beaten already, so that the fight is short and the remaining time suffices for the
    // flight.
    field.bases.Hurt(defender, 0.9f);
    // So fast that one step could carry it past the defender or the fort.
    field.Improve(ann, Fighter, {.speed = 10});
    field.marches.GoTo(ann, plane, Marches::Attack, fort);
    Pass(6);
    EXPECT_FALSE(field.Find(defender));
    EXPECT_LT(Distance(PositionOf(plane), PositionOf(fort)), 30);
}

TEST_F(BattlefieldTest, WhoIsStillOnTheWayWhenACityFallsGoesOnThere)
{
    const MapObjId foreign{Forces::Enemy, 1};
    const Vector2D place = PositionOf(foreign);
    field.marches.Order(ann, tank, {.eventType = Marches::Attack, .despos = place, .targetId = foreign});
    Pass(2);
    // The city is wrecked while the tank is still far away: of the distance of about 1000 it has
    // covered 20.
    field.fights.Bombard(ann, place, 1, 1000);
    field.diplomacy.Relate(Player, Forces::Enemy, RelationType::Neutrality); // nobody else stops it
    // Long enough for the whole distance at 10 a second, which takes about 100.
    Pass(150);
    EXPECT_LT(Distance(PositionOf(tank), place), 30);
}

TEST_F(BattlefieldTest, ShipsStayOnTheWater)
{
    Ground ground({{1, 1, {100, 100}, true}, {2, 2, {1100, 100}, true}});
    // The places where ships may lie. An order to anywhere else has to end at the nearest of them.
    ground.waters = {{100, 300}, {200, 300}};
    standin::Battlefield coast{ground, weapons, kinds};
    Side& side = coast.Join(Player, "Ann");
    coast.settlers.Settle(side, 0);
    coast.Drop(side, Warship, {100, 300});
    const MapObjId ship = coast.Units().back().state.id, foreign{Forces::Enemy, 1};
    for (const qv::ExecuteListBean& order :
         {ExecuteListBean{.despos = {900, 100}},
          ExecuteListBean{.eventType = Marches::Attack, .despos = {1100, 100}, .targetId = foreign}}) {
        coast.marches.Order(side, ship, order);
        coast.Pass(20);
        // Both goals lie to the east, so the second place is nearer: from 900, 100 it is about 728
        // away, the first about 825. The same holds for an attack on the city ashore.
        EXPECT_EQ(coast.Find(ship)->state.curpos, Vector2D(200, 300));
    }
    const MapObjId built = coast.bases.PutInto(side, Warship, 1, {Player, 1}).state.id;
    coast.marches.Deploy(side, built);
    // From the city at 100, 100 the first place is 200 away and the second about 224.
    EXPECT_EQ(coast.Find(built)->state.curpos, Vector2D(100, 300)) << "however far its camp is from there";
}

// Brings a battlefield with a river of its own. Blocks are 64 wide, so the three rows of water
// reach from y 128 to 320, and the bridge in the eighth column from x 448 to 512. Nobody settles
// here: the units are those a test drops.
class RiverTest : public BattlefieldTest {
protected:
    static constexpr int Infantry = 1001;
    // Five rows of 64 lie south of it.
    static constexpr float NorthBank = 320;

    // Takes the place of the Drop of the base class, which would put units on the other
    // battlefield.
    MapObjId Drop(int weapon, const Vector2D& place)
    {
        river.Drop(side, weapon, place);
        return river.Units().back().state.id;
    }

    standin::Battlefield river{Ground(MakeMap({
                                   ".........", // the south
                                   ".........", //
                                   "~~~~~~~=~", //
                                   "~~~~~~~=~", //
                                   "~~~~~~~=~", //
                                   ".........", //
                                   ".........", //
                                   ".........", //
                                   ".........", //
                               })),
                               weapons, kinds};
    Side& side = river.Join(Player, "Ann");
};

TEST_F(RiverTest, ShipsGoWhereTheyAreSentAndNotAshore)
{
    const Unit& ship = *river.Find(Drop(Warship, {160, 224}));
    const struct {
        Vector2D sent, comes;
    } cases[] = {{{170, 230}, {170, 230}},
                 {{160, 270}, {160, 270}},
                 {{230, 310}, {230, NorthBank - 32}},
                 {{160, 500}, {160, NorthBank - 32}},
                 {{480, 230}, {416, 230}}}; // a bridge
    for (const auto& [sent, comes] : cases)
        EXPECT_EQ(river.marches.PlaceFor(ship, sent), comes);
}

TEST_F(RiverTest, AShipLandsItsTroopsAtAShoreAlone)
{
    const MapObjId carrier = Drop(Carrier, {160, 200});
    const MapObjId company = river.bases.PutInto(side, Infantry, 1, carrier).state.id;
    // This place is 230 behind the bank, the beach below just 20.
    EXPECT_FALSE(river.bases.CanPutDown(side, carrier, {160, 550})) << "far inland";
    const Vector2D beach{100, NorthBank + 20};
    EXPECT_TRUE(river.bases.CanPutDown(side, carrier, beach));
    river.behaviours.Begin(side, carrier, MapObjState::SpecialBehavior1, beach);
    river.Pass(20);
    EXPECT_EQ(river.Find(company)->state.curpos, beach);
    // The ship can't come closer than y 288, so it stops about 52 from the beach and the company
    // has to cross the rest on getting out.
    EXPECT_LT(Distance(river.Find(carrier)->state.curpos, beach), 60);
}

TEST_F(RiverTest, NobodyWhoLeavesAShipStandsInTheWater)
{
    constexpr int Companies = 6;
    const MapObjId carrier = Drop(Carrier, {160, 200});
    for (int i = 0; i < Companies; i++)
        river.bases.PutInto(side, Infantry, 1, carrier);
    // Ids are kept, since the list of those aboard changes as soon as they get out.
    std::vector<MapObjId> companies;
    for (const Unit* each : river.bases.In(carrier))
        companies.push_back(each->state.id);
    const auto expectAshore = [&] {
        std::vector<Vector2D> places;
        for (const MapObjId& id : companies) {
            const Vector2D& place = river.Find(id)->state.curpos;
            // Either bank will do: the land begins north of 320 and south of 128.
            EXPECT_TRUE(place.y > NorthBank || place.y < 128) << place.y;
            for (const Vector2D& other : places)
                EXPECT_GT(Distance(other, place), 10);
            places.push_back(place);
        }
    };
    // Just 14 from the water, so there is no room for six companies in a circle around this place;
    // those on the wet side have to be put elsewhere.
    river.bases.PutDown(*river.Find(carrier), {100, NorthBank + 14});
    expectAshore();
    for (const MapObjId& id : companies) {
        river.marches.GoTo(side, id, Marches::Enter, carrier);
        // The company has to be aboard before it can be sent out again. They do this one by one,
        // so each has to find a place beside those already ashore.
        river.Pass(60);
        river.marches.Deploy(side, id);
    }
    expectAshore();
}

TEST_F(RiverTest, AShipTakesAboardAsManyAsItsValuesTell)
{
    const MapObjId carrier = Drop(Carrier, {160, 210});
    // Eight set out for a ship with room for six, and all are on their way before the first is
    // aboard. So the room has to be checked on boarding, not just when the order is given.
    for (int i = 0; i < RoomAboard + 2; i++)
        river.marches.GoTo(side, Drop(Infantry, {160, NorthBank + 20}), Marches::Enter, carrier);
    river.Pass(60);
    EXPECT_THAT(river.bases.In(carrier), SizeIs(RoomAboard));
}

TEST_F(RiverTest, WhoeverIsToBoardAShipStaysOnHisBank)
{
    const MapObjId carrier = Drop(Carrier, {160, 210}), company = Drop(Infantry, {160, NorthBank + 60});
    river.marches.GoTo(side, company, Marches::Enter, carrier);
    // The way must end on the bank and not at the ship, which lies in the river at y 210.
    EXPECT_GT(river.Find(company)->state.destList.back().y, NorthBank);
    // The 60 to the bank take six seconds; from there the company gets aboard.
    river.Pass(10);
    EXPECT_EQ(river.Find(company)->house, carrier);
}

TEST_F(BattlefieldTest, ASubmarineStaysUnderWaterUntilItIsToldToSurface)
{
    constexpr int Submarines = 207; // army type
    TCombatWeaponInfo boats = MakeWeapons();
    // Turns the warship into a submarine before the battlefield is made from the table.
    std::ranges::find(boats._data, Warship, &CombatWeaponInfo::id)->armyType = Submarines;
    standin::Battlefield sea{Ground({{1, 1, {100, 100}, true}}), boats, kinds};
    Side& side = sea.Join(Player, "Ann");
    sea.Drop(side, Warship, {600, 400});
    const MapObjId boat = sea.Units().back().state.id;
    const auto isIn = [&](int32_t state) { return standin::Has(sea.Find(boat)->state, state); };
    const auto isUnderWater = [&] { return isIn(MapObjState::SpecialBehavior1); };
    // Diving is ordered with one state and, once it is done, shown by another, SpecialBehavior1,
    // which the checks look for.
    sea.behaviours.Begin(side, boat, MapObjState::STATE_DIVING, {});
    sea.Pass(4);
    EXPECT_TRUE(isUnderWater());
    sea.marches.Order(side, boat, {.despos = {600, 430}});
    // After one of the three seconds that the 30 take, the boat has to be moving and under water
    // at once.
    sea.Pass(1);
    EXPECT_TRUE(isUnderWater() && isIn(MapObjState::MOVE));
    sea.Pass(5);
    EXPECT_TRUE(isUnderWater() && isIn(MapObjState::IDLE));
    sea.marches.Order(side, boat, {.despos = {600, 400}});
    sea.Pass(1);
    EXPECT_TRUE(isIn(MapObjState::MOVE));
    // Given in the middle of the march back, which it has to end: the boat lies in wait on the
    // spot and stays under water.
    sea.behaviours.Begin(side, boat, MapObjState::STATE_SNEAKATTACK, {});
    const Vector2D place = sea.Find(boat)->state.curpos;
    for (int second = 0; second < 6; second++)
        sea.Pass(1);
    EXPECT_EQ(sea.Find(boat)->state.curpos, place) << "it lies in wait there";
    EXPECT_TRUE(isUnderWater());
    sea.behaviours.Begin(side, boat, MapObjState::STATE_FLOATINGUP, {});
    // No time passes in between, so surfacing has to clear the state immediately.
    EXPECT_FALSE(isUnderWater());
}

TEST_F(BattlefieldTest, EverybodyGoesAroundWhatStopsHim)
{
    constexpr float BlockSide = 64;
    constexpr int Tank = 1003;
    const MapDataSet map = MakeMap({
        "~~~~~~~~~", // the south
        "~~~.~~~~~", //
        "~~~~~~~~~", //
        "~~~.~.~~~", //
        "~~~.~.~~~", //
        "~~~...~~~", //
        "~~~~~~~~~", //
        "~~~~~~~~~", //
        "~~~~~~~=~", // a bridge
    });
    standin::Battlefield isles{Ground(map), weapons, kinds};
    Side& side = isles.Join(Player, "Ann");
    using Blocks = std::vector<Vector2D>;
    // Places are counted in blocks, column first and rows from the south. The way lists the
    // corners and the goal but not the start. In the first case the tank at 3, 3 can't cross the
    // bay in column 4, so it goes north to row 5, east to column 5 and south again.
    const struct {
        const char* name;
        int weapon;
        Vector2D from;
        Blocks way;
    } cases[] = {
        {"a tank around the bay", Tank, {3, 3}, {{3, 5}, {5, 5}, {5, 3}}},
        {"a plane over it", Fighter, {3, 3}, {{5, 3}}},
        {"a tank along the shore", Tank, {3, 3}, {{3, 5}}},
        {"a tank from an isle, where the water is narrow", Tank, {3, 1}, {{3, 5}, {5, 5}}},
        {"a ship around the cape", Warship, {1, 5}, {{3, 6}, {7, 6}}},
    };
    // The middle of block 3 is at 3.5 * 64 = 224, and the loop below turns 224 back into 3. These
    // numbers have exact floats, so the ways can be compared with equality.
    const auto middle = [](const Vector2D& block) {
        return Vector2D{(block.x + 0.5f) * BlockSide, (block.y + 0.5f) * BlockSide};
    };
    for (const auto& each : cases) {
        isles.Drop(side, each.weapon, middle(each.from));
        const MapObjId id = isles.Units().back().state.id;
        // The way is complete as soon as the order is given, so no time has to pass.
        isles.marches.Order(side, id, {.despos = middle(each.way.back())});
        Blocks way;
        for (const Vector2D& place : isles.Find(id)->state.destList)
            way.push_back({place.x / BlockSide - 0.5f, place.y / BlockSide - 0.5f});
        EXPECT_EQ(way, each.way) << each.name;
    }
    // This is the tank of the first case. It still stands at 3, 3, but its march will end at 5, 3.
    const MapObjId tank = isles.Units().front().state.id;
    isles.marches.Order(side, tank, {.despos = middle({3, 3})}, true);
    // A waiting order starts where the one before it ends, so its way leads back around the bay.
    // Planned from where the tank stands now, it would be empty or wrong.
    EXPECT_EQ(isles.Find(tank)->orders.back()->pathList, (Blocks{middle({5, 5}), middle({3, 5}), middle({3, 3})}))
        << "the way that is drawn for what waits";
    const Vector2D bridge = middle({7, 8});
    // 22 beside the middle is still on the bridge, which is 32 wide to either side, yet the place
    // has to move closer to the middle.
    EXPECT_LT(Distance(isles.marches.PlaceFor(*isles.Find(tank), {bridge.x + 22, bridge.y}), bridge), 22)
        << "a company that holds a bridge stays together";
}

TEST_F(BattlefieldTest, ACityFallsOnlyWhenItLiesInRuins)
{
    const MapObjId foreign{Forces::Enemy, 1};
    const Vector2D place = PositionOf(foreign);
    // Makes peace, so that nobody stops the tank on its way, and reports whether the city is gone
    // under its old id. The id contains the owner, so a captured city has a new one.
    const auto capture = [&] {
        field.diplomacy.Relate(Player, Forces::Enemy, RelationType::Neutrality);
        field.marches.GoTo(ann, tank, Marches::Capture, foreign);
        Pass(150);
        return !field.Find(foreign);
    };
    field.diplomacy.Relate(Player, Forces::Enemy, RelationType::Hostile);
    field.shields.Raise(ann, 60);
    // With 10 the city is damaged but still stands, so it can't be taken. The 1000 further down
    // lay it in ruins.
    field.fights.Bombard(ann, place, 1, 10);
    EXPECT_FALSE(capture());
    // capture has made the two neutral, so they have to be foes again before the next bombardment.
    field.diplomacy.Relate(Player, Forces::Enemy, RelationType::Hostile);
    field.fights.Bombard(ann, place, 1, 1000);
    EXPECT_TRUE(capture());
    // The city has to live on as Ann's, at the same place. Its speed of 0 tells it from the tank,
    // which may stand there as well.
    EXPECT_TRUE(std::ranges::any_of(field.Units(), [&](const auto& unit) {
        return unit.state.id.owner == Player && unit.state.curpos == place && unit.state.objAttr.speed == 0;
    }));
}

TEST_F(BattlefieldTest, WhatTakesItsTimeDoesNotEndTheOrdersBehindIt)
{
    constexpr int ScoutCar = 1002;
    const MapObjId foreign{Forces::Enemy, 1};
    const Vector2D city = PositionOf(foreign), home = PositionOf(tank);
    // Reaches far enough to clear away the defenders along with the city.
    field.fights.Bombard(ann, city, 2000, 10000);
    field.marches.GoTo(ann, tank, Marches::Capture, foreign);
    // Taking the city lasts a while after the arrival. This march must neither start too early nor
    // be forgotten meanwhile.
    field.marches.Order(ann, tank, {.eventType = Marches::Move, .despos = home}, true);
    field.Drop(ann, ScoutCar, home);
    const MapObjId scouts = field.Units().back().state.id;
    field.marches.Order(ann, scouts, {.eventType = Marches::Move, .despos = city});
    // Here the scouts are already marching when they begin to scan; the march has to go on
    // afterwards. The second half of the test has it the other way round.
    field.behaviours.Begin(ann, scouts, MapObjState::SpecialBehavior2, {});
    // The tank needs about 200 seconds for the way there and back; the rest is for taking the
    // city.
    Pass(400);
    EXPECT_FALSE(field.Find(foreign));
    EXPECT_EQ(PositionOf(tank), home);
    EXPECT_EQ(PositionOf(scouts), city);

    field.Drop(ann, ScoutCar, home);
    const MapObjId others = field.Units().back().state.id;
    field.behaviours.Begin(ann, others, MapObjState::SpecialBehavior2, {});
    field.marches.Order(ann, others, {.eventType = Marches::Move, .despos = city}, true);
    Pass(1);
    EXPECT_EQ(PositionOf(others), home) << "what is lined up while they are busy waits, too";
    Pass(400);
    EXPECT_EQ(PositionOf(others), city);
}

TEST_F(BattlefieldTest, ATruceCoversAllThatOneHasAsLongAsOnePaysForIt)
{
    using standin::Shields;
    // A step has to pass before counting, so that buildings take on the cover of their new owner.
    const auto covered = [this](int64_t owner) {
        Pass(1);
        return std::ranges::count_if(field.Units(), [owner](const Unit& unit) {
            return unit.state.id.owner == owner && standin::IsCity(unit.state) && Shields::Covers(unit);
        });
    };
    for (const int days : {1, 2}) {
        field.shields.Raise(ann, 86'400);
        // Raising it again adds a day to what is left and doesn't start over. The tolerance covers
        // the time that passes while the test runs.
        EXPECT_NEAR(static_cast<double>(Shields::SecondsLeft(ann)), days * 86'400, 60);
    }
    field.conquests.Give(field.Join(Forces::Enemy, ""), {Forces::Enemy, 1}, Player);
    // The cover belongs to the player and not to the building: a city that he gets is covered and
    // one that he loses is not.
    EXPECT_EQ(covered(Player), 2);
    field.conquests.Give(ann, city, Forces::Enemy);
    EXPECT_EQ(covered(Player), 1);
    EXPECT_EQ(covered(Forces::Enemy), 0);
}

TEST_F(BattlefieldTest, UnderATruceNothingIsLost)
{
    const MapObjId foreign{Forces::Enemy, 1};
    Side& foe = field.Join(Forces::Enemy, "");
    const auto health = [&] { return field.Find(foreign)->state.objAttr.curHp; };
    field.fights.Bombard(ann, PositionOf(foreign), 300, 10);
    const int32_t before = health();
    field.shields.Raise(foe, 600);
    field.fights.Devastate(Player, foe.area, 1e6);
    // Both stand right at the city, so distance can't be the reason why they do nothing.
    const MapObjId gun = Drop(ann, 1001, PositionOf(foreign)), company = Drop(ann, 1001, PositionOf(foreign));
    field.behaviours.Begin(ann, gun, MapObjState::SpecialBehavior2, PositionOf(foreign));
    field.marches.GoTo(ann, company, Marches::Attack, foreign);
    Pass(4);
    EXPECT_EQ(health(), before);
    EXPECT_FALSE(IsIn(gun, MapObjState::ATTACK));
    // The attack is dropped, not put off until the truce is over.
    EXPECT_THAT(field.Find(company)->orders, SizeIs(0));

    // Ends the truce early; the step after it lets the units learn of that.
    foe.shieldEnd = 0;
    Pass(1);
    // The city is in ruins and could be taken, so after this the new truce is the one thing that
    // protects it.
    field.fights.Bombard(ann, PositionOf(foreign), 1, 1e6);
    field.shields.Raise(foe, 600);
    field.conquests.Capture(Player, foreign);
    Pass(1);
    // Found under the old id, so it still has its old owner.
    EXPECT_TRUE(field.Find(foreign));
}

TEST_F(BattlefieldTest, WhoeverHasLostAllRulesFromTheFirstCityThatHeTakes)
{
    const MapObjId foreign{Forces::Enemy, 1};
    const Vector2D there = PositionOf(foreign);
    // Leaves Ann without any city, so the next one she gets has to become her capital and her
    // home.
    field.conquests.Give(ann, city, Forces::Raiders);
    field.conquests.Give(field.Join(Forces::Enemy, ""), foreign, Player);
    ASSERT_TRUE(field.Find(ann.city));
    EXPECT_EQ(PositionOf(ann.city), there);
    EXPECT_EQ(ann.home, there);
}

TEST_F(BattlefieldTest, WhoeverIsInABuildingComesOutWhenItGetsANewOwner)
{
    const MapObjId company = field.bases.PutInto(ann, 1001, 1, city).state.id;
    field.bases.Rally(ann, city, {100, 300});
    field.conquests.Give(ann, city, Forces::Enemy);
    EXPECT_FALSE(field.Find(company)->house);
    // The city moves to the end of Units() when it changes hands. An empty position means that no
    // gathering place is set.
    EXPECT_EQ(field.Units().back().rally, Vector2D()) << "and its new owner gathers his somewhere else";
}

TEST_F(BattlefieldTest, WhoeverIsInACampComesOutToFollowOrToShell)
{
    const MapObjId camp = Drop(ann, 2005, {600, 400}), leader = Drop(ann, 1001, {600, 300});
    const MapObjId company = field.bases.PutInto(ann, 1001, 1, camp).state.id;
    const MapObjId gun = field.bases.PutInto(ann, 1004, 1, camp).state.id;
    field.marches.Follow(ann, company, leader);
    // The aim is 15 from the camp. Both orders reach troops that are still inside and have to
    // bring them out first.
    field.behaviours.Begin(ann, gun, MapObjState::SpecialBehavior2, {615, 400});
    Pass(15);
    EXPECT_FALSE(field.Find(gun)->house);
    EXPECT_LT(Distance(PositionOf(company), PositionOf(leader)), 50);
}

TEST_F(BattlefieldTest, OnlyAircraftFollowWhoeverTheyAreTold)
{
    const MapObjId tank = Drop(ann, 1003, {600, 400}), plane = Drop(ann, 1101, {600, 300});
    field.marches.Follow(ann, tank, plane);
    // The tank is on the ground, so nobody becomes its leader, while the plane may follow it.
    EXPECT_FALSE(field.Find(tank)->leader);
    field.marches.Follow(ann, plane, tank);
    EXPECT_TRUE(field.Find(plane)->leader);
}

TEST_F(BattlefieldTest, TroopsThatGuardAPlaceOrFollowOneStandSideBySide)
{
    std::vector<MapObjId> army;
    // Ten companies, 40 apart, who are then all sent to the same spot.
    for (float x = 600; x < 1000; x += 40)
        army.push_back(Drop(ann, 1001, {x, 400}));
    const auto expectApart = [&] {
        Pass(60);
        for (const MapObjId& one : army)
            for (const MapObjId& other : army)
                if (one != other) {
                    // Compares each with each. Troops that crowd on one point would be at a
                    // distance of 0.
                    EXPECT_GT(Distance(PositionOf(one), PositionOf(other)), 18);
                }
    };
    const auto follow = [&](const MapObjId& leader) { // nobody follows himself
        for (const MapObjId& each : army)
            field.marches.Follow(ann, each, leader);
    };
    for (const MapObjId& each : army)
        field.behaviours.Begin(ann, each, MapObjState::SpecialBehavior1, {700, 400});
    expectApart();
    follow(army[0]);
    field.marches.Order(ann, army[0], {.despos = {700, 500}});
    expectApart();

    // The first now follows the second, who had followed him. If the old tie remained, the two
    // would chase one another without end.
    follow(army[1]);
    const Vector2D there = PositionOf(army[1]);
    expectApart();
    EXPECT_EQ(PositionOf(army[1]), there) << "who leads them now no longer follows the first";
}

TEST_F(BattlefieldTest, TroopsThatComeOutOfACampStandSideBySide)
{
    const MapObjId camp = Drop(ann, 2005, {600, 400});
    // Once without a gathering place, when they stay around the camp, and once with one.
    for (const Vector2D& rally : {Vector2D(), {700, 500}}) {
        field.bases.Rally(ann, camp, rally);
        std::vector<MapObjId> army;
        for (int i = 0; i < 10; i++)
            army.push_back(field.bases.PutInto(ann, 1001, 1, camp).state.id);
        for (const MapObjId& each : army) {
            field.marches.Deploy(ann, each);
            // Those who are out already stand still by then, so a newcomer has to look for a place
            // that is free and can't rely on a common formation.
            Pass(20); // the others come later
        }
        for (const MapObjId& one : army)
            for (const MapObjId& other : army)
                if (one != other) {
                    EXPECT_GT(Distance(PositionOf(one), PositionOf(other)), 18) << rally.x;
                }
    }
}

TEST_F(BattlefieldTest, ParatroopsOfSeveralPlanesStandSideBySide)
{
    const Vector2D there{700, 500};
    std::vector<MapObjId> army;
    // Either plane knows just its own two passengers, but the second has to leave room for those
    // of the first.
    for (int planes = 0; planes < 2; planes++) {
        const MapObjId plane = Drop(ann, Transport, {600, 400});
        for (int i = 0; i < 2; i++)
            army.push_back(field.bases.PutInto(ann, 1001, 1, plane).state.id);
        field.behaviours.Begin(ann, plane, MapObjState::SpecialBehavior1, there);
    }
    // The flight of about 141 takes some 14 seconds.
    Pass(20);
    for (const MapObjId& one : army) {
        EXPECT_LT(Distance(PositionOf(one), there), 60);
        for (const MapObjId& other : army)
            if (one != other) {
                EXPECT_GT(Distance(PositionOf(one), PositionOf(other)), 18);
            }
    }
}

TEST_F(BattlefieldTest, WhoeverIsInACampDigsInBesideIt)
{
    const MapObjId camp = Drop(ann, 2005, {600, 400});
    const MapObjId company = field.bases.PutInto(ann, 1001, 1, camp).state.id;
    // No place is given: the company has to come out and choose one itself.
    field.behaviours.Begin(ann, company, MapObjState::SpecialBehavior1, {});
    Pass(15);
    EXPECT_TRUE(IsIn(company, MapObjState::SpecialBehavior1));
    EXPECT_GT(Distance(PositionOf(company), PositionOf(camp)), 20);
}

TEST_F(BattlefieldTest, WhoeverIsInACampComesOutOfItsRuins)
{
    const MapObjId camp = Drop(ann, 2005, {600, 400});
    const MapObjId company = field.bases.PutInto(ann, 1001, 1, camp).state.id;
    field.fights.Bombard(field.Join(Forces::Enemy, ""), {600, 400}, 1, 10000);
    Pass(1);
    // A building in ruins stays on the ground, and whoever was in it survives, unlike those aboard
    // a unit that is destroyed.
    ASSERT_TRUE(field.Find(camp) && field.Find(company));
    EXPECT_FALSE(field.Find(company)->house);
    // Nobody can move into ruins, so this order leads nowhere.
    field.marches.GoTo(ann, company, Marches::Enter, camp);
    Pass(10);
    EXPECT_FALSE(field.Find(company)->house);
}

TEST_F(BattlefieldTest, ShellingEndsOnceOnlyRuinsAreThere)
{
    const Vector2D ruin = PositionOf({Forces::Enemy, 1}), near{ruin.x, ruin.y + 15};
    field.fights.Bombard(ann, ruin, 200, 10000);
    // The gun stands 15 from the ruin and 18 from the second place, so both are in range and it
    // fires at once.
    for (const Vector2D& place : {ruin, Vector2D{near.x, near.y + 18}}) {
        field.Drop(ann, 1004, near);
        const MapObjId gun = field.Units().back().state.id;
        field.behaviours.Begin(ann, gun, MapObjState::SpecialBehavior2, place);
        EXPECT_TRUE(field.Find(gun)->shelled);
        Pass(4);
        EXPECT_EQ(field.Find(gun)->shelled.has_value(), place != ruin) << "somebody may still come to a meadow";
    }
    const MapObjId bombers[] = {Drop(ann, Bomber, near), Drop(ann, Bomber, near)};
    for (const MapObjId& bomber : bombers)
        field.behaviours.Begin(ann, bomber, MapObjState::SpecialBehavior2, ruin);
    Pass(4);
    std::vector<Vector2D> homes;
    for (const MapObjId& bomber : bombers) {
        // With nothing left to bombard, the bombers are already on their way; the last point of
        // the way is where they will come to rest.
        ASSERT_FALSE(field.Find(bomber)->state.destList.empty());
        homes.push_back(field.Find(bomber)->state.destList.back());
        EXPECT_LT(Distance(homes.back(), PositionOf(city)), 100) << "out of the fire";
    }
    EXPECT_GT(Distance(homes[0], homes[1]), 18) << "side by side";
}

TEST_F(BattlefieldTest, ABomberFliesToWhatItBombardsAndGunsStayWhereTheyAre)
{
    // The aim is 60 away, three times the attackRange.
    const Vector2D start = PositionOf(tank), there{start.x, start.y + 60};
    for (const int weapon : {1004, Bomber}) {
        field.Drop(ann, weapon, start);
        const MapObjId gun = field.Units().back().state.id;
        // For guns that is out of range and they stay silent. A bomber flies there, so distance
        // doesn't matter to it.
        EXPECT_EQ(field.behaviours.IsOutOfRange(ann, gun, MapObjState::SpecialBehavior2, there), weapon != Bomber);
        field.behaviours.Begin(ann, gun, MapObjState::SpecialBehavior2, there);
        EXPECT_FALSE(field.Find(gun)->shelled);
        // The bomber needs six of these seconds for the 60.
        Pass(7);
        EXPECT_EQ(field.Find(gun)->shelled.has_value(), weapon == Bomber);
        EXPECT_NEAR(Distance(PositionOf(gun), there), weapon == Bomber ? 0 : 60, 0.1);
    }
    const MapObjId bomber = Drop(ann, Bomber, there);
    // Stopped once above its aim and once on the way there; either way it has to fly home instead
    // of hovering.
    for (const float away : {0.f, 300.f}) {
        field.behaviours.Begin(ann, bomber, MapObjState::SpecialBehavior2, {there.x, there.y + away});
        Pass(1);
        field.behaviours.End(ann, bomber);
        ASSERT_FALSE(field.Find(bomber)->state.destList.empty()) << away;
        EXPECT_LT(Distance(field.Find(bomber)->state.destList.back(), PositionOf(city)), 100) << "out of the fire";
    }
    field.Drop(ann, 1004, start);
    const MapObjId gun = field.Units().back().state.id;
    // Here 25 beyond the range are still accepted, while the 60 above, 40 beyond it, were not.
    const Vector2D besideTheAim{start.x, start.y + field.Find(gun)->state.objAttr.range + 25};
    field.behaviours.Begin(ann, gun, MapObjState::SpecialBehavior2, besideTheAim);
    EXPECT_TRUE(field.Find(gun)->shelled) << "a whole battery fires when the player has aimed within its reach";
}

// Also the one whose number means something else to other troops.
TEST_F(BattlefieldTest, EngineersBuildWhateverTheyAreTold)
{
    const Vector2D start = PositionOf(tank);
    field.Drop(ann, Engineers, start);
    const MapObjId army = field.Units().back().state.id;
    // Counted after the engineers have been added, so that the difference is the number of
    // buildings, and it also shows that the engineers are not used up.
    const size_t before = field.Units().size(), jobs = 25;
    for (size_t i = 0; i < jobs; ++i) {
        // The next site is 20 away, which takes two seconds; the third is for building.
        const Vector2D place{start.x, start.y + 20 * static_cast<float>(i)};
        field.engineers.Assign(ann, {.army = army, .weapon = 2005, .place = place}, false);
        Pass(3);
    }
    EXPECT_EQ(field.Units().size(), before + jobs);
}

TEST_F(BattlefieldTest, EngineersForgetWhatTheyWaitForOnceTheyAreSentElsewhere)
{
    const Vector2D place = PositionOf(city), aside{place.x + 100, place.y};
    // One repair at a time: the city's own, begun below, makes the engineers wait for their turn.
    field.works.repairedAtOnce = 1;
    field.bases.Hurt(city, 0.5f);
    // What happens to the waiting engineers: nothing, a second job, a march elsewhere or a halt.
    enum Order { Wait, BuildToo, Go, Stay };
    for (const Order order : {Wait, BuildToo, Go, Stay}) {
        ASSERT_TRUE(field.works.WorkOn(ann, city, MapObjState::Repairing));
        const MapObjId army = Drop(ann, Engineers, place);
        field.engineers.Assign(ann, {.army = army, .type = FacilityWorkType::Repair, .facility = city}, false);
        Pass(2);
        if (order == BuildToo) field.engineers.Assign(ann, {.army = army, .weapon = 2005, .place = aside}, false);
        if (order == Go) field.marches.Order(ann, army, {.eventType = Marches::Move, .despos = aside});
        if (order == Stay) field.marches.Stop(ann, army);
        Pass(8);
        // By now the first repair is over, so the city is under repair only if the engineers have
        // taken their turn. Another job leaves them in line, while a march or a halt takes them
        // out.
        EXPECT_EQ(IsIn(city, MapObjState::Repairing), order == Wait || order == BuildToo) << order;
        // Lets any repair come to its end, since WorkOn has to succeed again in the next round.
        Pass(20);
    }
}

TEST_F(BattlefieldTest, ThePlayerHearsOfWhatIsInView)
{
    Show({50, 50}, {100, 100});
    EXPECT_THAT(screen->Take<MoveToEnter>()[0]->enterList, SizeIs(1)) << "the city";
    field.marches.Order(ann, tank, {.despos = {100, 100}});
    Pass(60);
    EXPECT_EQ(screen->Take<MoveToEnter>()[0]->enterList[0]->id, tank);
    // The view moves to a corner where nothing stands, so the city and the tank both leave it.
    field.sight.Look(ann, {1, 1}, {.bottomLeft = {0, 0}, .viewSize = {10, 10}}, false);
    EXPECT_THAT(screen->Take<ChangeViewRes>()[0]->leaveList, SizeIs(2));
}

TEST_F(BattlefieldTest, WhoeverSeesAWorkLaterIsToldHowFarItIs)
{
    field.bases.Hurt(city, 0.5f);
    ASSERT_TRUE(field.works.WorkOn(ann, city, MapObjState::Repairing));
    Pass(3);
    // Opened only now, so the message about what is there has to tell of the three seconds already
    // gone.
    Show({50, 50}, {100, 100});
    const MapObjState state = screen->Take<MoveToEnter>()[0]->enterList[0]->objAttr.curState;
    ASSERT_THAT(state.processes, SizeIs(1));
    EXPECT_EQ(state.processes.begin()->second->curTime, 3);
}

// Else troops would stand there and not fire.
TEST_F(BattlefieldTest, WhoeverSeesAFightLaterIsToldWhoFiresAtWhom)
{
    constexpr int Infantry = 1001, Artillery = 1004;
    const Vector2D place{620, 405};
    const MapObjId attacker = Drop(ann, Infantry, {600, 400}), gun = Drop(ann, Artillery, {605, 410}),
                   foe = Drop(field.Join(Forces::Enemy, ""), Infantry, place);
    field.marches.GoTo(ann, attacker, Marches::Attack, foe);
    field.behaviours.Begin(ann, gun, MapObjState::SpecialBehavior2, place);
    Pass(1);
    Show({500, 300}, {200, 200});
    const auto news = screen->Take<MoveToEnter>().front();
    // Sorted by attacker, because the order of the fights in the message doesn't matter.
    qvio::Map<MapObjId, FightObjAttr> fights;
    for (const auto& fight : news->fightObjList)
        fights[fight->attackerId] = *fight;
    EXPECT_EQ(fights[attacker].defenderId, foe);
    // The gun fires at a place and not at somebody. A fight missing from the message would pass
    // this check as well, but not the next one.
    EXPECT_EQ(fights[gun].defenderId, MapObjId());
    EXPECT_EQ(fights[gun].defenderPos, place);
}

TEST_F(BattlefieldTest, LandIsNobodysWhereNobodyHasBegunAndWhereTheOnlyOwnerHasGivenUp)
{
    const Ground ground({{1, 1, {100, 100}, true}, {2, 1, {100, 400}, true}, {3, 2, {1100, 100}, true}});
    standin::Battlefield shared{ground, weapons, kinds};
    Side &first = shared.Join(1, "Ann"), &second = shared.Join(2, "Bo");
    shared.settlers.Settle(first, 1);
    shared.settlers.Settle(second, 2);
    // The first player holds place 1, while place 2 on the same side is free and thus belongs to
    // nobody. The second player sits at place 3.
    EXPECT_EQ(shared.land.Holders()[1], 1);
    EXPECT_EQ(shared.land.Holders()[2], 0);

    shared.sight.Show(second, screen, {.bottomLeft = {-500, -500}, .viewSize = {3000, 3000}});
    shared.conquests.Abandon(first);
    const auto told = screen->Take<TerritoryChanged>();
    ASSERT_THAT(told, SizeIs(2));
    EXPECT_EQ(told[0]->newOwnerId, 0);
}

// A room holds as many as there are cities.
TEST_F(BattlefieldTest, TheLastPlayerHasThePlaceOfTheEnemyWhomNobodyPlays)
{
    const Ground ground({{1, 1, {100, 100}, true}, {2, 2, {1100, 100}, true}});
    standin::Battlefield shared{ground, weapons, kinds};
    Side &first = shared.Join(1, "Ann"), &last = shared.Join(2, "Bo"), &late = shared.Join(3, "Cid");
    ASSERT_TRUE(shared.settlers.Settle(first, 0));
    // The other city belongs to the enemy whom nobody plays, and he makes way for a person. After
    // that both are taken and the third gets none.
    EXPECT_TRUE(shared.settlers.Settle(last, 0));
    EXPECT_THAT(shared.land.CitiesOf(last).cities, SizeIs(1));
    EXPECT_FALSE(shared.settlers.Settle(late, 0)) << "players keep theirs";
    EXPECT_THAT(shared.land.CitiesOf(first).cities, SizeIs(1));
}

TEST_F(BattlefieldTest, TheCitadelStaysWhenItsOwnerLeavesForGood)
{
    // The place that belongs to side 0 becomes the citadel, which no player starts with.
    const Ground ground({{1, 1, {100, 100}, true}, {2, 2, {1100, 100}, true}, {3, 0, {600, 600}, true}});
    standin::Battlefield shared{ground, weapons, kinds};
    Side& owner = shared.Join(1, "Ann");
    const MapObjId citadel = shared.land.Citadel()->state.id;
    // A gift changes the owner in its id, so the citadel is looked up anew after this instead of
    // by the old id.
    shared.conquests.Give(shared.Join(citadel.owner, ""), citadel, owner.id);
    ASSERT_EQ(shared.land.Citadel()->state.id.owner, owner.id);
    shared.conquests.Abandon(owner);
    ASSERT_TRUE(shared.land.Citadel());
    // It goes back to an owner whom nobody plays and doesn't vanish with the player.
    EXPECT_TRUE(MapObjId::isNpc(shared.land.Citadel()->state.id.owner));
}

// The enemy holds no land but the citadel then.
TEST_F(BattlefieldTest, AFullAllianceGoesOnFightingWhenItsFirstMemberHasLeftForGood)
{
    const Ground ground({{1, 1, {100, 100}, true}, {2, 2, {1100, 100}, true}, {3, 0, {600, 600}, true}});
    standin::Battlefield shared{ground, weapons, kinds};
    Side &first = shared.Join(1, "Ann"), &last = shared.Join(2, "Bo");
    first.alliance = last.alliance = int64_t{2} << 60;
    ASSERT_TRUE(shared.settlers.Settle(first, 0));
    ASSERT_TRUE(shared.settlers.Settle(last, 0));
    ASSERT_TRUE(shared.diplomacy.AreFoes(last.id, shared.land.Citadel()->state.id.owner));
    shared.conquests.Abandon(first);
    // The alliance still lists him, but a member who has left must no longer decide who its foes
    // are.
    first.hasGivenUp = true;
    EXPECT_TRUE(shared.diplomacy.AreFoes(last.id, shared.land.Citadel()->state.id.owner));
}

TEST_F(BattlefieldTest, PlayersMeet)
{
    const auto other = std::make_shared<Screen>();
    // Two sides with two cities each.
    const Ground ground(
        {{1, 1, {100, 100}, true}, {2, 1, {100, 400}, true}, {3, 2, {1100, 100}, true}, {4, 2, {1100, 400}, true}});
    standin::Battlefield shared{ground, weapons, kinds};
    Side &first = shared.Join(1, "Ann"), &second = shared.Join(2, "Bo"), &third = shared.Join(3, "Cid");
    EXPECT_TRUE(shared.settlers.Settle(first, 1));
    EXPECT_TRUE(shared.settlers.Settle(second, 1));
    EXPECT_FALSE(shared.settlers.Settle(third, 1)) << "both cities are taken";
    // With 0 he gets a place on whichever side has one, here the other side, and is thus a foe of
    // the first two.
    EXPECT_TRUE(shared.settlers.Settle(third, 0));
    EXPECT_FALSE(shared.diplomacy.AreFoes(1, 2));
    EXPECT_TRUE(shared.diplomacy.AreFoes(1, 3));
    EXPECT_EQ(shared.land.Owners()[2], 2);

    // Wide enough for all four cities, so that no message is missing because of the view.
    const ViewParam all{.bottomLeft = {-500, -500}, .viewSize = {3000, 3000}};
    shared.sight.Show(first, screen, all);
    shared.sight.Show(second, other, all);
    shared.marches.Order(second, {1, 13}, {.despos = {100, 200}});
    EXPECT_TRUE(shared.Find({1, 13})->orders.empty()) << "somebody else's tank";
    shared.marches.Order(first, {1, 13}, {.despos = {100, 200}});
    // Exactly one: the order for somebody else's tank must not have set anything in motion either.
    EXPECT_THAT(other->Take<MoveBroadcast>(), SizeIs(1));
    EXPECT_THAT(other->Take<AddExecuteListRep>(), SizeIs(0)) << "orders are secret";
}
