/*
 * Checks how actors on the battle map follow the server, by handing them messages and letting time
 * run. Enter brings units in, Tell delivers a message, Pass advances the clock, and Find gives the
 * actor whose place, facing, attributes or model are then read. A map position (x, y) appears in
 * the world as x and z. States are bit masks, so a test sets 1 << state. Where a test keeps a
 * reference to a model or one of its parts, it does so to see what becomes of that same object
 * later.
 */
#include "client/battle/view/BasePresenter.h"
#include "client/battle/view/Bullet.h"
#include "client/battle/view/PanelHudText.h"
#include "client/core/ConfigSets.h"
#include "config/tables/weapon.h"
#include "engine/Scene.h"
#include "engine/model/TextMesh.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithObjects.h"

#include <algorithm>

class ActorTest : public WithObjects {};

TEST_F(ActorTest, UnitsWalkAlongTheirWayAndStopWhereTheServerSays)
{
    const MapObjId id = Id(Me);
    Enter({Unit(id, {100, 100})});
    // The unit covers 10 a second: after 1 second it is halfway up the first stretch of 20, after
    // 3 it has turned the corner and gone 10 of the next 30, which gives (110, 120).
    Tell(MoveBroadcast::Data{.id = id, .curPos = {100, 100}, .toList = {{100, 120}, {130, 120}}});
    Pass(1);
    EXPECT_LT(Off(id, {100, 110}), 0.5f);
    Pass(2);
    EXPECT_LT(Off(id, {110, 120}), 0.5f);
    EXPECT_GT(Find(id)->TransformForward().x, 0.9f);

    // It is a bit behind, and glides there within a second.
    Tell(MoveStopBroadcast::Data{.id = id, .curpos = {125, 120}});
    Pass(1.1);
    EXPECT_LT(Off(id, {125, 120}), 0.1f);
    // The way went on to 130, so these further seconds show that the rest of it was dropped.
    Pass(3);
    EXPECT_LT(Off(id, {125, 120}), 0.1f);
}

// A stop without any way behind it: the record that comes late tells of another place.
TEST_F(ActorTest, NewsOfManyComeInOneMessage)
{
    Enter({Unit(Id(Me, 1), {100, 100}), Unit(Id(Me, 2), {200, 100})});
    // The first record has a way and is walked: 30 units at 10 a second end within the 4 seconds.
    // The second has none and names a place 20 from the unit, which has to be brought there.
    Tell(MoveStopBroadcastBatch::Data{
        .list = {Share(MoveBroadcastBean{.id = Id(Me, 1), .curPos = {100, 100}, .toList = {{130, 100}}}),
                 Share(MoveBroadcastBean{.id = Id(Me, 2), .curPos = {220, 100}})}});
    Pass(4);
    EXPECT_LT(Off(Id(Me, 1), {130, 100}), 1) << "it goes on";
    EXPECT_LT(Off(Id(Me, 2), {220, 100}), 1) << "it stands there";

    BatchNotifyChange::Data changes;
    for (const int32_t instance : {1, 2}) {
        EnterAttr hurt = Unit(Id(Me, instance), {100, 100});
        // Without a later stamp than that of the record held, the new health would be ignored.
        hurt.lastUpdateTime = 2000;
        hurt.objAttr.curHp = 10 * instance;
        changes.changes.push_back(Share(NotifyChangeBean{.mapObj = hurt}));
    }
    Tell(changes);
    EXPECT_EQ(Find(Id(Me, 1))->Attr().objAttr.curHp, 10);
    EXPECT_EQ(Find(Id(Me, 2))->Attr().objAttr.curHp, 20);
}

TEST_F(ActorTest, ANewRecordMovesWhoStandsElsewhere)
{
    const MapObjId id = Id(Me);
    Enter({Unit(id, {100, 100})});
    // It carries the same stamp as the record that entered, so the other place in it must have no
    // effect; 1001 is enough to make it count.
    EnterAttr news = Unit(id, {140, 100});
    Tell(NotifyChange::Data{.mapObj = news});
    Pass(2);
    EXPECT_LT(Off(id, {100, 100}), 0.1f) << "it was no newer";
    news.lastUpdateTime = 1001;
    Tell(NotifyChange::Data{.mapObj = news});
    Pass(2);
    EXPECT_LT(Off(id, {140, 100}), 0.1f);
}

TEST_F(ActorTest, AnAttackerTurnsShootsAndTheBlowCounts)
{
    const MapObjId mine = Id(Me), foe = Id(Foe);
    EnterAttr city = Unit(foe, {100, 70}, 2005);
    city.objAttr.curState.processes[MapObjState::Leveluping] = Share(ProcessState{.curTime = 10, .totalTime = 100});
    Enter({Unit(mine, {100, 100}), city});

    const FightObjAttr fight{
        .attackerId = mine, .attackerPos = {100, 100}, .defenderId = foe, .defenderPos = {100, 70}};
    const MapObjState attacks{.value = 1 << MapObjState::ATTACK};
    Tell(MapStartAttack::Data{.fightAttrObj = fight, .time = 1000, .curState = attacks});
    bool shot = false;
    // Small steps for up to 10 seconds, as a bullet can be found only while it is in the scene.
    for (int i = 0; i < 200 && !shot; i++) {
        Pass(0.05);
        shot = bool(Scene::Get<Bullet>());
    }
    EXPECT_TRUE(shot);
    // The foe lies at z 70 and the attacker at 100, so facing it means looking along negative z.
    EXPECT_LT(Find(mine)->TransformForward().z, -0.99f);

    // Blows come faster than once a second, and the city builds on meanwhile.
    for (const auto& [time, hp] : {std::pair{1600, 90}, {2200, 80}, {1900, 95}, {2800, 70}, {3400, 60}})
        Tell(MapAttackResult::Data{.fightAttrObj = fight,
                                   .attackerInfo = {.curState = attacks, .curHp = 100, .maxHp = 100},
                                   .defenderInfo = {.curHp = hp, .maxHp = 100},
                                   .time = time});
    // The blow of 1900 comes after that of 2200 and must not disturb the result. From 1000 to 3400
    // are 2.4 seconds, so 10 becomes 12. The blows in order are 600 apart, and a count that
    // dropped the fraction at each would never leave 10.
    const MapObjAttr& hit = Find(foe)->Attr().objAttr;
    EXPECT_EQ(hit.curHp, 60);
    EXPECT_EQ(hit.curState.processes.at(MapObjState::Leveluping)->curTime, 12);
}

// Not every server says that it is idle then.
TEST_F(ActorTest, WhoPausesInAFightHoldsItsFireAndGoesOn)
{
    Enter({Unit(Id(Me), {100, 100}), Unit(Id(Foe), {100, 130})});
    // The target is set just once, so the second attack phase fires at it only if the pause has
    // not cleared it.
    Find(Id(Me))->SetAttackTarget(Id(Foe), {100, 130}, false);
    const struct {
        int32_t state;
        bool fires;
    } phases[] = {{MapObjState::ATTACK, true}, {MapObjState::Occupying, false}, {MapObjState::ATTACK, true}};
    for (const auto& [state, fires] : phases) {
        Find(Id(Me))->SetState(1 << state);
        Pass(3); // what is in the air arrives
        bool shot = false;
        // The full 10 seconds are watched even after a bullet was seen, since the phase without
        // fire has to stay quiet for all of them.
        for (int i = 0; i < 100; i++) {
            Pass(0.1);
            shot |= bool(Scene::Get<Bullet>());
        }
        EXPECT_EQ(shot, fires) << state;
    }
}

TEST_F(ActorTest, GunsBombardAPlaceThatNobodySees)
{
    auto weapons = Config<TCombatWeaponInfo>()._data;
    // The row of 1001 has to exist, as the result of the search is used at once. A full copy is
    // changed and handed back, so the other weapons keep their rows.
    std::ranges::find(weapons, 1001, &CombatWeaponInfo::id)->armyType = 12;
    Content::SetRows<TCombatWeaponInfo>(weapons);
    // The foe is 140 away from the place under fire, and no unit stands there: the gun has a
    // position to turn to, but no actor.
    Enter({Unit(Id(Me), {100, 100}, 1001), Unit(Id(Foe), {300, 100})});
    const MapObjState bombards{.value = 1 << MapObjState::SpecialBehavior2};
    Tell(MapStartAoeAttack::Data{.attackerId = Id(Me), .targetPos = {160, 100}, .curState = bombards});
    bool shot = false;
    for (int i = 0; i < 100 && !shot; i++) {
        Pass(0.1);
        shot = bool(Scene::Get<Bullet>());
    }
    EXPECT_TRUE(shot);
    EXPECT_GT(Find(Id(Me))->TransformForward().x, 0.99f);
    Tell(MapAoeAttackResult::Data{.attackerId = Id(Me),
                                  .attackerInfo = {.curState = bombards, .curHp = 100, .maxHp = 100},
                                  .defenderInfoList = {{Id(Foe), Share(BattleMapObjInfo{.curHp = 40, .maxHp = 100})}},
                                  .time = 2000});
    EXPECT_EQ(Find(Id(Foe))->Attr().objAttr.curHp, 40);
}

TEST_F(ActorTest, TheDeadGoOnceTheirModelHasShownIt)
{
    EnterAttr seen = Unit(Id(Me), {100, 100}), hidden = Unit(Id(Foe), {100, 120});
    Enter({seen, hidden});
    // Both get the same state and stamp, yet the first is still there for a while and the second
    // goes at once.
    seen.objAttr.curState.value = hidden.objAttr.curState.value = 1 << MapObjState::DEAD;
    seen.lastUpdateTime = hidden.lastUpdateTime = 2000;
    Tell(NotifyChange::Data{.mapObj = seen});
    Tell(NotifyChange::Data{.mapObj = hidden});
    EXPECT_TRUE(Find(Id(Me)));
    EXPECT_FALSE(Find(Id(Foe)));
    Pass(5.1);
    EXPECT_FALSE(Find(Id(Me)));

    // One that was dead when it came.
    seen.id = Id(Me, 2);
    // The record still has the dead state from above, so this unit was never there alive.
    Enter({seen});
    Pass(5.1);
    EXPECT_FALSE(Find(seen.id));
}

TEST_F(ActorTest, ModelsServeOneAfterTheOther)
{
    Enter({Unit(Id(Me), {100, 100})});
    const Ref<IPresenter> model = Find(Id(Me))->CurrentPresenter();
    ASSERT_TRUE(model);
    // Selected before it leaves, so that a mark left on the model would show in the material
    // compared below.
    Find(Id(Me))->SetIsSelected(true);
    Tell(MoveToLeave::Data{.leaveList = {Id(Me)}});
    EXPECT_FALSE(Find(Id(Me)));
    EXPECT_FALSE(model->GetGameObject().IsActive());

    // Two enter where one model waits: the first gets the used one, the second a new one to
    // compare with. Their order in this list decides which is which.
    Enter({Unit(Id(Me, 2), {200, 100}), Unit(Id(Me, 3), {220, 100})});
    const Ref<IPresenter> used = Find(Id(Me, 2))->CurrentPresenter(), fresh = Find(Id(Me, 3))->CurrentPresenter();
    EXPECT_EQ(used, model);
    // No trace of the selection: they are drawn together.
    EXPECT_EQ(used->GetGameObject().Get<MeshRenderer>()->material,
              fresh->GetGameObject().Get<MeshRenderer>()->material);
    EXPECT_EQ(used->GetGameObject().Position(), Vector3(200, 0, 100));
}

TEST_F(ActorTest, SoldiersThatVanishWhileTheyFallLeaveAWholeModel)
{
    constexpr int32_t Infantry = 1001;
    Enter({Unit(Id(Me), {100, 100}, Infantry)});
    // The same renderer is checked to the end, which works because the next unit of this kind gets
    // this very model back.
    const auto circle = Find(Id(Me))->CurrentPresenter()->GetGameObject().Find("circle")->Get<Renderer>();
    Find(Id(Me))->SetState(1 << MapObjState::DEAD);
    Pass(0.5);
    EXPECT_TRUE(circle->enabled);
    Pass(1.5);
    EXPECT_FALSE(circle->enabled);
    // It leaves 2 seconds after its death, when the circle is off already; the reuse has to switch
    // it on again.
    Tell(MoveToLeave::Data{.leaveList = {Id(Me)}});
    Enter({Unit(Id(Me, 2), {200, 100}, Infantry)});
    EXPECT_TRUE(circle->enabled);
}

TEST_F(ActorTest, AViewThatWasForgedIsNotApplied)
{
    ChangeViewRes::Data view{.enterList = {Share(Unit(Id(Me), {100, 100}))}};
    view.encryptHashCode = 5;
    Expect("ChangeViewRes hash changed");
    Tell(view);
    EXPECT_FALSE(Find(Id(Me)));
    // The same view with hash 0 is applied, so it was the hash alone that held the first one back.
    view.encryptHashCode = 0;
    Tell(view);
    EXPECT_TRUE(Find(Id(Me)));
}

// Whoever lies in a corner of the range, or just across the edge of a square.
TEST_F(ActorTest, ARangeFindsAllThatAreNear)
{
    std::vector<EnterAttr> units;
    // 20 rows of 20, 13 apart, cover 0 to 247 both ways and so several squares of 64.
    for (int32_t i = 0; i < 400; i++)
        units.push_back(Unit(Id(Me, i), {float(i % 20) * 13, float(i / 20) * 13}));
    Enter(units);
    for (const int32_t range : {5, 20, 64, 100, 200}) {
        // The centre lies 1 short of the edge at 128 and 1 past that at 64. At range 5 just one
        // unit is near, the one at (130, 65), 3 away and in the next square.
        const Vector3 centre(127, 0, 65);
        size_t near = 0;
        for (const EnterAttr& unit : units)
            near += glm::distance(Vector2(unit.curpos.x, unit.curpos.y), Vector2(127, 65)) < float(range);
        std::vector<Ref<Actor>> found;
        ActorManager::Instance()->GetActorInRange(centre, range, found);
        EXPECT_EQ(found.size(), near) << range;
    }
    // A target that the server puts out of this world.
    std::vector<Ref<Actor>> found;
    ActorManager::Instance()->GetActorInRange({INFINITY, 0, 1e15f}, 200, found);
    EXPECT_TRUE(found.empty());
}

// By squares of 64 units, and not with each step of the border.
TEST_F(ActorTest, AnAreaTellsWhoComesAndGoes)
{
    Enter({Unit(Id(Me), {100, 100}), Unit(Id(Foe), {300, 100})});
    ActorGridManager& grid = ActorManager::Instance()->Grid();
    std::string told;
    grid.OnObjEnterRange.Add(ActorManager::Instance().Get(),
                             [&](int32_t, Actor& actor) { told += actor.IsMy() ? "+me" : "+foe"; });
    grid.OnObjLeaveRange.Add(ActorManager::Instance().Get(),
                             [&](int32_t, Actor& actor) { told += actor.IsMy() ? "-me" : "-foe"; });
    // Each case starts from the area that the one before left. The unit at 100 comes between 133
    // and 131 and goes between 133 and 135, so 133 changes nothing in either direction. At 250 the
    // area ends at 290, short of the foe at 300, but it touches the square from 256 to 320.
    const struct {
        float left;
        const char* told;
    } cases[] = {{133, ""}, {131, "+me"}, {133, ""}, {135, "-me"}, {250, "+foe"}};
    for (const auto& each : cases) {
        told.clear();
        grid.UpdateCustomRange(1, {each.left, 64, 40, 64});
        EXPECT_EQ(told, each.told) << each.left;
    }
    told.clear();
    // The area stays where the last case left it. Here the actor moves into it, and that has to be
    // told without another UpdateCustomRange.
    Find(Id(Me))->SetTransformPos({260, 0, 100});
    EXPECT_EQ(told, "+me");
}

TEST_F(ActorTest, WhoMattersMostIsKnownAtOnce)
{
    constexpr int32_t city = 2005, tanks = 1003;
    // Seen by Me in alliance 5: an own city counts 3, an ally's city 2, an ally's tanks 1 and a
    // stranger's tanks 0.
    const struct {
        int64_t owner, alliance;
        int32_t weapon, priority;
    } cases[] = {{Me, 0, city, 3}, {Foe, 5, city, 2}, {Foe, 5, tanks, 1}, {Foe, 6, tanks, 0}};
    for (const auto& each : cases) {
        EnterAttr attr = Unit(Id(each.owner), {100, 100}, each.weapon);
        attr.gangId = each.alliance;
        EXPECT_EQ(ActorManager::GetEnterAttrPriority(attr, Me, 5), each.priority);
    }
}

TEST_F(ActorTest, ADomeTellsHowLongACityIsProtected)
{
    EnterAttr city = Unit(Id(Me), {100, 100}, 2005);
    city.objAttr.nbuffs = {Share(PNBuff{.buffId = 2, .lifetime = 63})};
    Enter({city});
    Find(Id(Me))->SetExposed(false);
    // Time runs on while the city is not exposed: 51 of the 63 seconds are gone when the dome is
    // read, which leaves 12. After 13 more, 64 have passed and it is hidden.
    Pass(50);
    Find(Id(Me))->SetExposed(true); // seen late
    Pass(1);
    const Ref<Object> dome = Find(Id(Me))->Owner().FindFirst("Fanghuzhao");
    ASSERT_TRUE(dome);
    EXPECT_TRUE(dome->IsActive());
    EXPECT_EQ(dome->GetBelow<TextMesh>(true)->text, "12S");
    Pass(13);
    EXPECT_FALSE(dome->IsActive());
}

TEST_F(ActorTest, WhatAFoeLeavesFloatsUpOneAfterTheOther)
{
    Tell(TKillNpcrewardRes::Data{.goods = {{1, 50}, {3, 20}}, .pos = {100, 100}});
    const auto reward = Scene::Get<PanelHudText>();
    ASSERT_TRUE(reward);
    EXPECT_EQ(reward->RewardText->GetText(), "+50");
    Pass(2);
    EXPECT_EQ(reward->RewardText->GetText(), "+20");
    Pass(2);
    EXPECT_FALSE(reward);
}

TEST_F(ActorTest, RuinsStandInTheBuildingsPlaceUntilItIsRebuilt)
{
    const MapObjId id = Id(Me);
    Enter({Unit(id, {100, 100}, 2005)});
    Pass(0.1);
    const Ref<Object> model = &Find(id)->CurrentPresenter()->GetGameObject();
    // Fetched before any ruins stand, so that it means the building's own walls and not a part
    // added later.
    const Ref<MeshRenderer> walls = model->GetBelow<MeshRenderer>();
    const Ref<Renderer> ring = model->Find("circle")->Get<Renderer>();
    const struct {
        int32_t state;
        const char* shown;
    } cases[] = {{MapObjState::RUIN, "Ruins"}, {MapObjState::Pacifying, "Pacify"}, {MapObjState::IDLE, ""}};
    for (const auto& [state, shown] : cases) {
        Find(id)->SetState(1 << state);
        Pass(0.1);
        for (const char* name : {"Ruins", "Pacify"})
            EXPECT_EQ(bool(model->Find(name)), std::string(name) == shown) << name << " at " << state;
        // An empty name stands for the rebuilt building, where walls and ring are visible again.
        EXPECT_EQ(walls->enabled, !*shown);
        EXPECT_EQ(ring->enabled, !*shown);
    }
}

TEST_F(ActorTest, ASubmarineShowsWhereItLiesInWaitAndThatItStrikes)
{
    auto weapons = Config<TCombatWeaponInfo>()._data;
    std::ranges::find(weapons, 1202, &CombatWeaponInfo::id)->armyType = 207;
    Content::SetRows<TCombatWeaponInfo>(weapons);
    EnterAttr boat = Unit(Id(Me), {100, 100}, 1202);
    boat.objAttr.range = 30;
    boat.objAttr.curState.value = 1 << MapObjState::SpecialBehavior1;
    boat.objAttr.curState.processes[MapObjState::Executing] = Share(ProcessState{.totalTime = 100});
    Enter({boat});
    Pass(0.1);
    Object& top = Find(Id(Me))->Owner();
    // The attack switches the ring off but keeps the object, so this reference can still be asked
    // afterwards.
    const Ref<Object> ring = top.Find("Circle3");
    ASSERT_TRUE(ring);
    EXPECT_TRUE(ring->IsActive());
    EXPECT_FALSE(top.Find("policy_effect_1"));
    Find(Id(Me))->SetState(1 << MapObjState::ATTACK);
    Pass(0.1);
    EXPECT_FALSE(ring->IsActive());
    EXPECT_TRUE(top.Find("policy_effect_1"));
}
