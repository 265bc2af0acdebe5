#include "client/ui/boxes/PanelConsumeDialog.h"
#include "config/tables/building.h"
#include "protocol/messages/ls/common.h"
#include "protocol/messages/ls/gang_goods.h"
#include "protocol/messages/ls/gang_member.h"
#include "tests/battle/HudTest.h"
#include "tests/fixtures/Content.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

// Orders that concern alliances, given to the object that is selected.
class GangOrdersTest : public HudTest {
protected:
    enum Command { Apply = 87, Invite = 88 };
    static constexpr int64_t Gang = (int64_t{2} << 60) + 6;

    GangOrdersTest() { Session::RoleData = Share(LobbyLoginRep::Data{._roleName = "Ann"}); }
    void SelectOther(int64_t gang)
    {
        EnterAttr unit = Unit(Id(Foe, 9), {Meadow.x, Meadow.z + 20});
        unit.gangId = gang;
        Enter({unit});
        Selector::Instance()->SetSingleSelection(PickInfo::Of(*Find(Id(Foe, 9))));
        Settle();
    }
    static bool IsOffered(int32_t command) { return CommandManager::Instance()->Commands().at(command)->CanRun(); }
    static bool IsRunning() { return CommandManager::Instance()->RunningCommandId() != 0; }
    void Give(int32_t command)
    {
        CommandManager::Instance()->InvokeCmd(command);
        Settle();
    }
};

TEST_F(GangOrdersTest, WhoIsInNoneAppliesAndWhoIsInOneInvites)
{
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

TEST_F(GangOrdersTest, AnApplicationRunsUntilItsOwnAnswer)
{
    PlayerManager::MainPlayer()._ganId = -1;
    SelectOther(Gang);
    Give(Apply);
    EXPECT_EQ(server.Last<BattlefieldJoinGangApplyReq>()->gangId, Gang);
    Tell(RequestRes::Data{.reqType = 5, .ret = 194});
    TakeNotice();
    EXPECT_TRUE(IsRunning());
    Tell(BattlefieldJoinGangApplyRes::Data{});
    EXPECT_FALSE(IsRunning());
    EXPECT_EQ(TakeNotice(), "Your application waits for approval.");
    Tell(BattlefiedlApproveGangRes::Data{.gangId = Gang});
    EXPECT_EQ(TakeNotice(), "");

    Give(Apply);
    Tell(RequestRes::Data{.reqType = BattlefieldJoinGangApplyReq::PROTOCOL_TYPE, .ret = 194});
    EXPECT_FALSE(IsRunning());
    TakeNotice();

    Give(Apply);
    Pass(5.5);
    EXPECT_FALSE(IsRunning());
    EXPECT_THAT(TakeNotice(), HasSubstr("busy"));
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
    for (const Case& each : {Case{-1, 3, "You are in no alliance."}, Case{Gang, 1, "It would be your last city."},
                             Case{Gang, 2, "Your alliance will own this city."}}) {
        player._ganId = each.gang;
        player._cities.assign(each.cities, Share(CityAttr{}));
        order->Run();
        Settle();
        EXPECT_THAT(Text(Opened<PanelConsumeDialog>()->Panel), HasSubstr(each.text));
        EXPECT_EQ(server.Count<CreateGangCityReq>(), 0);
        Click(Opened<PanelConsumeDialog>(), "ConfirmBtn");
    }
    EXPECT_EQ(server.Last<CreateGangCityReq>()->id, Id(Me, 1));
}
