/*
 * Checks that the state bits, buffs and settings of a unit reach its model. Each test puts one
 * unit on the map, changes its state or sends an update, lets a little time pass and then looks at
 * the parts, height or weapon of the model. The unit has to be entered first, because its model is
 * reached through its current presenter.
 */
#include "client/battle/view/BasePresenter.h"
#include "client/core/ConfigSets.h"
#include "config/tables/weapon.h"
#include "engine/Scene.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/WithObjects.h"

// What units of special kinds show of what they do.
class StancesTest : public WithObjects {
protected:
    static constexpr int32_t ScoutCar = 1002, Transport = 1103, Submarine = 1202;

    static Object& ModelOf(const MapObjId& id) { return Find(id)->CurrentPresenter()->GetGameObject(); }
    // Takes a whole mask, not the number of a bit, and replaces the former state. The short wait
    // gives the presenter time to follow before the model is looked at.
    void Set(int32_t state)
    {
        Find(Id(Me))->SetState(state);
        Pass(0.1);
    }
};

TEST_F(StancesTest, AScoutCarScansUnlessItHidesOrWasFound)
{
    using State = MapObjState;
    Enter({Unit(Id(Me), {100, 100}, ScoutCar)});
    const Ref<Object> circle = ModelOf(Id(Me)).Find("scan"), alarm = ModelOf(Id(Me)).Find("found");
    // Executing2 alone scans, and Executing beside it changes nothing. SpecialBehavior1 stops the
    // scan, and SpecialBehavior2 on top of that raises the alarm.
    const struct {
        int32_t state;
        bool scans, isFound;
    } cases[] = {
        {1 << State::Executing2, true, false},
        {1 << State::Executing2 | 1 << State::SpecialBehavior1, false, false},
        {1 << State::Executing2 | 1 << State::Executing, true, false},
        {1 << State::Executing2 | 1 << State::SpecialBehavior1 | 1 << State::SpecialBehavior2, false, true},
    };
    for (const auto& [state, scans, isFound] : cases) {
        Set(state);
        EXPECT_EQ(circle->IsActive(), scans) << state;
        EXPECT_EQ(alarm->IsActive(), isFound) << state;
    }
}

TEST_F(StancesTest, SoldiersBuildAWallAndStandBehindIt)
{
    using State = MapObjState;
    Enter({Unit(Id(Me), {100, 100}, 1001)});
    // These are bit numbers, unlike the masks in the test above; the loop shifts them. Returning
    // to MOVE at the end shows that the wall goes away again.
    const struct {
        int32_t state;
        const char* shown;
    } cases[] = {{State::IDLE, "troop"},
                 {State::Executing, "building"},
                 {State::SpecialBehavior1, "troop wall"},
                 {State::MOVE, "troop"}};
    for (const auto& [state, shown] : cases) {
        Set(1 << state);
        std::string parts;
        // The names are joined in this fixed order, so "troop wall" means that both parts are
        // active and the building is not.
        for (const char* name : {"troop", "building", "wall"})
            if (ModelOf(Id(Me)).Find(name)->IsActive()) parts += (parts.empty() ? "" : " ") + std::string(name);
        EXPECT_EQ(parts, shown) << state;
    }
}

TEST_F(StancesTest, ATransportDropsSupplies)
{
    Enter({Unit(Id(Me), {100, 100}, Transport)});
    // A full second without the state shows that the supplies come from Supplying and not merely
    // from being on the map.
    Pass(1);
    EXPECT_FALSE(Scene::Find("supplies"));
    Set(1 << MapObjState::Supplying);
    EXPECT_TRUE(Scene::Find("supplies"));
}

TEST_F(StancesTest, ASubmarineDivesAndComesUp)
{
    // The rows are copied, changed and put back before the boat enters, so that it is made with
    // invisibility already set. The search result is used unchecked: the table must hold a row for
    // the submarine.
    auto weapons = Config<TCombatWeaponInfo>()._data;
    std::ranges::find(weapons, Submarine, &CombatWeaponInfo::id)->invisibility = 1;
    Content::SetRows<TCombatWeaponInfo>(weapons);
    Enter({Unit(Id(Me), {100, 100}, Submarine)});
    Find(Id(Me))->SetIsSelected(true); // by whoever tells it to
    Set(1 << MapObjState::SpecialBehavior1);
    EXPECT_LT(ModelOf(Id(Me)).LocalPosition().y, 0);
    Set(1 << MapObjState::IDLE);
    EXPECT_EQ(ModelOf(Id(Me)).LocalPosition().y, 0);
}

TEST_F(StancesTest, ABomberDropsFireForAsLongAsItCarriesSome)
{
    constexpr int32_t Bomber = 1102;
    EnterAttr bomber = Unit(Id(Me), {100, 100}, Bomber);
    Enter({bomber});
    const auto weapon = ModelOf(Id(Me)).Get<ShootingParams>();
    const auto bombs = weapon->_shooting;
    bomber.objAttr.nbuffs = {Share(PNBuff{.buffId = 3012})};
    // The buff is cleared at the end of the first round, so the second update arrives without it
    // and the first kind of shot must return. Each update carries a later lastUpdateTime than the
    // one before.
    for (const bool burns : {true, false}) {
        bomber.lastUpdateTime++;
        Tell(NotifyChange::Data{.mapObj = bomber});
        Pass(0.1);
        EXPECT_EQ(weapon->_shooting != bombs, burns);
        bomber.objAttr.nbuffs.clear();
    }
    // The next one that has the model drops bombs.
    bomber.objAttr.nbuffs = {Share(PNBuff{.buffId = 3012})};
    bomber.lastUpdateTime++;
    Tell(NotifyChange::Data{.mapObj = bomber});
    // The unit leaves while it still has the buff, and no update takes the buff away first.
    // Leaving itself must therefore put the shot back.
    Tell(MoveToLeave::Data{.leaveList = {Id(Me)}});
    EXPECT_EQ(weapon->_shooting, bombs);
}
