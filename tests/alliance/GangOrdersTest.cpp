/*
 * Checks the alliance orders a player gives to a selected object on the battlefield: applying to
 * its alliance, inviting its owner, founding an alliance city and starting a wonder. A test writes
 * the player's own alliance straight into the player data, enters and selects an object and runs a
 * command. It then looks at the request the test server received and at the notice or question on
 * screen. Replies are fed in by hand through Tell, so the order in which news arrives is part of
 * each case.
 */
#include "client/battle/select/CommandId.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "config/tables/building.h"
#include "protocol/messages/ls/gang_goods.h"
#include "protocol/messages/ls/gang_member.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/InBattle.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

// Orders that concern alliances, given to the object that is selected.
class GangOrdersTest : public InBattle {
protected:
    static constexpr int32_t Apply = CommandId::GangApply, Invite = CommandId::GangInvite;
    // This is 2^61 + 6, so an id that was cut to 32 bits would become 6, and one that passed
    // through a double would lose the 6.
    static constexpr int64_t Gang = (int64_t{2} << 60) + 6;

    GangOrdersTest() { Session::RoleData->_roleName = "Ann"; }
    // Calling it again enters the same object id with another alliance, which lets one test go
    // through several relations. A gang of -1 stands for no alliance.
    void SelectOther(int64_t gang)
    {
        EnterAttr unit = Unit(Id(Foe, 9), {Meadow.x, Meadow.z + 20});
        unit.gangId = gang;
        Enter({unit});
        Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Foe, 9))));
        Settle();
    }
    static bool IsOffered(int32_t command) { return CommandManager::Instance()->Commands().at(command)->CanRun(); }
    void Give(int32_t command)
    {
        CommandManager::Instance()->InvokeCmd(command);
        Settle();
    }
};

TEST_F(GangOrdersTest, WhoIsInNoneAppliesAndWhoIsInOneInvites)
{
    // The four rows pair having an alliance with having none, on both sides. With both in
    // alliances, Gang + 1 against Gang, neither order is offered.
    for (const auto& [own, other, applies, invites] : {std::tuple(int64_t{-1}, Gang, true, false),
                                                       {Gang + 1, Gang, false, false},
                                                       {Gang + 1, int64_t{-1}, false, true},
                                                       {int64_t{-1}, int64_t{-1}, false, false}}) {
        PlayerManager::MainPlayer()._ganId = own;
        SelectOther(other);
        EXPECT_EQ(IsOffered(Apply), applies) << own << " " << other;
        EXPECT_EQ(IsOffered(Invite), invites) << own << " " << other;
    }
}

TEST_F(GangOrdersTest, AnApplicationSaysWhatBecameOfIt)
{
    PlayerManager::MainPlayer()._ganId = -1;
    SelectOther(Gang);
    Give(Apply);
    EXPECT_EQ(server.Last<BattlefieldJoinGangApplyReq>()->gangId, Gang);
    Tell(BattlefieldJoinGangApplyRes::Data{});
    EXPECT_EQ(TakeNotice(), "Your application waits for approval.");

    Give(Apply);
    // The reply is as empty as the first one, so the notice has to follow from the alliance the
    // player has when it arrives.
    PlayerManager::MainPlayer()._ganId = Gang; // at once
    Tell(BattlefieldJoinGangApplyRes::Data{});
    EXPECT_EQ(TakeNotice(), "You are in the alliance now.");

    // Or the alliance says so before the server has answered.
    PlayerManager::MainPlayer()._ganId = -1;
    Give(Apply);
    Tell(BattlefiedlApproveGangRes::Data{.gangId = Gang});
    EXPECT_EQ(TakeNotice(), "You are in the alliance now.");
    // The approval has already given the news, so the late reply must not give it a second time.
    Tell(BattlefieldJoinGangApplyRes::Data{});
    EXPECT_EQ(TakeNotice(), "");
    PlayerManager::MainPlayer()._ganId = Gang;

    SelectOther(-1);
    Give(Invite);
    EXPECT_EQ(server.Last<BattlefieldGanginviteReq>()->targetRoleId, Foe);
    Tell(BattlefieldGanginviteRes::Data{});
    EXPECT_EQ(TakeNotice(), "Your invitation is on its way.");
}

TEST_F(GangOrdersTest, AnAllianceCityIsASecondOne)
{
    Content::SetRows<TBuildingCost>({{.battlefieldId = 1, .buildingId = 2023, .level = 1, .costMoney = 700}});
    PlayerInfo& player = PlayerManager::MainPlayer();
    const auto order = Object::Make("order")->Add("CmdGangCityCreate").As<ICommand>();
    Select(1);
    struct Case {
        int64_t gang;
        size_t cities;
        const char* text;
    };
    // No alliance counts before the number of cities, hence 3 cities in the first row. The count
    // of requests is taken before Agree, so a request sent wrongly by one round's consent shows up
    // in the next round.
    for (const Case& each : {Case{-1, 3, "You are in no alliance."}, Case{Gang, 1, "you would have none left."},
                             Case{Gang, 2, "Your alliance will own this city."}}) {
        player._ganId = each.gang;
        player._cities.assign(each.cities, Share(CityAttr{}));
        order->Run();
        Settle();
        EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr(each.text));
        EXPECT_EQ(server.Count<CreateGangCityReq>(), 0);
        Agree();
    }
    EXPECT_EQ(server.Last<CreateGangCityReq>()->id, Id(Me, 1));
}

TEST_F(GangOrdersTest, NobodyPaysForAWonderThatIsBeingBuilt)
{
    constexpr int32_t AllianceCity = 2023, Wonder = 2027;
    Content::SetRows<TBuildingCost>({{.battlefieldId = 1, .buildingId = Wonder, .level = 1, .costMoney = 700}});
    PlayerManager::MainPlayer()._ganId = Gang;
    EnterAttr city = Unit({Gang, 9}, {Meadow.x, Meadow.z + 30}, AllianceCity);
    Enter({city});
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(city.id)));
    Settle();
    Give(CommandId::GangMiracleCreate);
    Pass(1);
    ASSERT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr("700"));
    // The value is a mask with one bit for each state, while the processes are keyed by the state
    // number itself.
    city.objAttr.curState = {.value = 1 << MapObjState::RebuildingToCity,
                             .processes = {{MapObjState::RebuildingToCity, Share(ProcessState{.totalTime = 10})}}};
    // The change has to be newer than the state the city entered with.
    city.lastUpdateTime++;
    Tell(NotifyChange::Data{.mapObj = city});
    Settle();
    // The question was put before the building began, so consent has to be judged by the city's
    // present state.
    Agree();
    EXPECT_EQ(server.Count<CreateGangMiracleReq>(), 0) << "it would be paid for once more";
}
