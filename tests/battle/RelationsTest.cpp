#include "client/battle/sight/ScoutManager.h"
#include "client/core/Session.h"
#include "config/tables/battlefield.h"
#include "tests/battle/MapTest.h"
#include "tests/fixtures/Content.h"

class RelationsTest : public MapTest {
protected:
    static constexpr int64_t Npc = int64_t{1} << 60 | 5, Gang = int64_t{2} << 60 | 1, OtherGang = int64_t{2} << 60 | 2,
                             NoGang = -1;
};

TEST_F(RelationsTest, AnAllianceCountsBeforeItsMembers)
{
    using enum DiplomacyType;
    Session::EnterBattleData = Share(EnterBattleFromLobbyReq::Data{.battleId = 90});
    Battlefield battlefield{.id = 90};
    battlefield.npcRelation = 1;
    battlefield._relation = "3,2";
    battlefield._gangRelation = "1";
    Content::SetRows<TBattlefield>({battlefield});
    DiplomacyManager& relations = *Object::Make("relations")->Add<DiplomacyManager>();
    int initialized = 0;
    relations.OnInitialized.Add(&relations, [&] { initialized++; });
    Tell(SynRelationship::Data{.enemies = {20, 21}, .friends = {22, Npc}, .surrenders = {23, Me}});

    struct Case {
        int64_t owner, gang;
        DiplomacyType alone, allied; // without and with an alliance of the player's own
    };
    const Case cases[] = {
        {Me, OtherGang, Owner, Owner},  {20, NoGang, Enemy, Enemy},       {20, Gang, Enemy, Friend},
        {22, OtherGang, Friend, Enemy}, {23, Gang, Surrender, Surrender}, {Npc, NoGang, Enemy, Enemy},
        {99, NoGang, Neutral, Neutral},
    };
    for (const int64_t own : {NoGang, Gang}) {
        Tell(SynGangRelationship::Data{.gangId = own});
        for (const Case& each : cases)
            EXPECT_EQ(relations.GetDiplomacy(each.owner, each.gang), own == NoGang ? each.alone : each.allied)
                << each.owner << " of " << each.gang;
    }
    EXPECT_EQ(initialized, 1);
}

TEST_F(RelationsTest, TheOwnSideSeesWhatIsNear)
{
    Object::Make("scouts")->Add<ScoutManager>();
    const auto far = [](int32_t instance, float east) { return Unit(Id(Foe, instance), {1100 + east, 1700}); };
    EnterAttr shooter = far(3, 300);
    EnterAttr scout = Unit(Id(Foe, 4), {1100, 1720}, 1002);
    scout.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior1; // in hiding
    Enter({Unit(Id(Me), {1100, 1700}), far(1, 30), far(2, 120), shooter, scout});
    Pass(1);
    EXPECT_FALSE(Find(Id(Foe, 4))->Exposed());
    EXPECT_TRUE(Find(Id(Me))->Exposed());
    EXPECT_TRUE(Find(Id(Foe, 1))->Exposed());
    EXPECT_FALSE(Find(Id(Foe, 2))->Exposed());
    EXPECT_FALSE(Find(Id(Foe, 3))->Exposed());
    // News of others make nobody vanish, not even for a moment.
    bool stays = false;
    const auto relations = DiplomacyManager::Instance();
    relations->OnDiplomacyChange.Add(&*relations, [&] { stays = Find(Id(Foe, 1))->Exposed(); });
    Tell(RelationChange::Data{.addenemies = {33}});
    EXPECT_TRUE(stays);
    // Whoever shoots at the own side is seen.
    Find(Id(Foe, 3))->SetState(1 << MapObjState::ATTACK);
    Find(Id(Foe, 3))->SetAttackTarget(Id(Me), {1100, 1700}, false);
    Pass(1);
    EXPECT_TRUE(Find(Id(Foe, 3))->Exposed());
}

TEST_F(RelationsTest, EachGroundLetsOthersPass)
{
    struct Case {
        const char* name;
        Vector2D place;
        bool isSea;
        bool tank, ship, plane;
    };
    const float side = static_cast<float>(TerrainDatabase::Side()) * TerrainDatabase::BlockSide;
    const Case cases[] = {
        {"meadow", {Meadow.x, Meadow.z}, false, true, false, true},
        {"river", {1500, 1400}, true, false, true, true},
        {"bridge", {27.5f * 64, 22.5f * 64}, false, true, true, true},
        {"mountain", {10, 10}, false, false, false, true},
        {"outside", {side, 100}, false, false, false, false},
        {"outside", {-1, 100}, false, false, false, false},
    };
    for (const auto& [name, place, isSea, tank, ship, plane] : cases) {
        SCOPED_TRACE(name);
        EXPECT_EQ(TerrainDatabase::IsSea({place.x, 0, place.y}), isSea);
        EXPECT_EQ(GameUtils::CanPass(place, 3), tank);
        EXPECT_EQ(GameUtils::CanPass(place, 202), ship);
        EXPECT_EQ(GameUtils::CanPass(place, 101), plane);
    }
}
