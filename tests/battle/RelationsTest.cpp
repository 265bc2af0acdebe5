/*
 * Checks which relation wins when several apply to one owner. The manager gets the player's lists
 * first and then the player's alliance, and the same owners are looked up without and with one.
 */
#include "client/core/Session.h"
#include "config/tables/battlefield.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/OnMap.h"

class RelationsTest : public OnMap {
protected:
    static constexpr int64_t Npc = int64_t{1} << 60 | 5, Gang = int64_t{2} << 60 | 1, OtherGang = int64_t{2} << 60 | 2,
                             NoGang = -1;
};

TEST_F(RelationsTest, AnAllianceCountsBeforeItsMembers)
{
    using enum DiplomacyType;
    // The id has to match the row set below, from which the battlefield's own relations are taken.
    Session::EnterBattleData->battleId = 90;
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
    // Player 20 is a listed enemy but becomes a friend in a shared alliance; 22 goes the other
    // way. Me stays Owner though listed as surrendered, 23 keeps its surrender even in the
    // player's alliance, and 99 is in no list and stays neutral.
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
    // The second alliance message changes relations but must not announce the start again.
    EXPECT_EQ(initialized, 1);
}
