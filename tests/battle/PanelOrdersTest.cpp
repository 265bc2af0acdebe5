/*
 * Drives the battle client through its command list and checks the windows, notices and server
 * requests that result. The fixture's helpers select a unit on the map and press a command by its
 * number, settling after each step so that later checks see the finished state. The tests script
 * server replies, then inspect the last request sent and the text shown. Two of them also take the
 * selected unit out of view and expect its commands to keep working from what the selection
 * already holds.
 */
#include "client/battle/cities/PanelCaptureMain.h"
#include "client/battle/cities/PanelCityProtectMain.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/relations/PanelDiplomacy.h"
#include "client/battle/select/CommandId.h"
#include "protocol/messages/lobby/social.h"
#include "protocol/messages/ls/army_order.h"
#include "protocol/messages/ls/globallist_army.h"
#include "protocol/messages/ls/relation.h"
#include "protocol/messages/ls/view_protect.h"
#include "tests/fixtures/InBattle.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

// Orders that open a window for what is selected.
class PanelOrdersTest : public InBattle {
protected:
    // The unit must have entered the view beforehand, because the result of Find is dereferenced
    // unchecked.
    void Select(const MapObjId& id)
    {
        Selector::Instance()->TurnTo(PickInfo::Of(*Find(id)));
        Settle();
    }
    static Ref<ui::Node> Command(int32_t id)
    {
        // Children of the list are named by the command number in decimal, so 86 is looked up as
        // "86".
        return PanelCommands::Instance()->ItemList->GetChild(std::to_string(id));
    }
    static bool IsOffered(int32_t id) { return PanelCommands::Instance()->ItemList->HasChild(std::to_string(id)); }
    void Press(int32_t id)
    {
        Click(Command(id));
        Settle();
    }
};

TEST_F(PanelOrdersTest, PlayersAreAddressedThroughTheirTroops)
{
    constexpr int32_t AddFriend = 86, NPC = 3;
    EnterAttr foe = Unit(Id(Foe, 4), {Meadow.x + 80, Meadow.z});
    foe._pName = "Ann";
    // The shift needs a 64-bit operand; shifting a plain int by 62 would be undefined.
    const int64_t npc = int64_t{1} << 62;
    Enter({foe, Unit(Id(npc, NPC), {Meadow.x + 90, Meadow.z})});
    // Neither the player's own troops nor this NPC unit may offer the command, while the foe
    // selected next must.
    for (const MapObjId& id : {Id(Me, 1), Id(npc, NPC)}) {
        Select(id);
        EXPECT_FALSE(IsOffered(AddFriend)) << id.owner;
    }
    Select(foe.id);
    server.Answer<LobbyAddFriendByPushReq>(LobbyRequestRes::Data{.reqType = LobbyAddFriendByPushReq::PROTOCOL_TYPE});
    Press(AddFriend);
    ASSERT_TRUE(server.Last<LobbyAddFriendByPushReq>());
    EXPECT_EQ(server.Last<LobbyAddFriendByPushReq>()->targetRoleName(), "Ann");

    // Peace has to be agreed on; whoever asks too often is told so. The window closes either way.
    const std::pair<int32_t, const char*> answers[] = {{0, "Your proposal is on its way."},
                                                       {1302, "You don't have enough money."}};
    // The two replies differ only in their code, so the code alone decides the notice. Each pass
    // opens the window anew, which relies on the previous pass having closed it.
    for (const auto& [code, text] : answers) {
        server.Answer<ReqAddRelation>(AddRelationRes::Data{
            .retCode = code, .typeId = ReqAddRelation::ToNeutral, .fromRelationType = ReqAddRelation::ToEnemy});
        Press(CommandId::Diplomacy);
        Picture("diplomacy.png");
        Click(Opened<PanelDiplomacy>(), "OnNeutralClick");
        EXPECT_EQ(server.Last<ReqAddRelation>()->addname(), "Ann");
        EXPECT_EQ(server.Last<ReqAddRelation>()->typeId, ReqAddRelation::ToNeutral);
        EXPECT_EQ(TakeNotice(), text);
        EXPECT_FALSE(IsOpen<PanelDiplomacy>());
    }

    Tell(MoveToLeave::Data{.leaveList = {foe.id}}); // the player looks elsewhere
    Press(AddFriend);
    // One request came from the first press and one from this press, made without selecting again
    // after the unit left.
    EXPECT_EQ(server.Count<LobbyAddFriendByPushReq>(), 2);
    EXPECT_EQ(server.Last<LobbyAddFriendByPushReq>()->targetRoleName(), "Ann");
    Press(CommandId::Diplomacy);
    const auto relations = Opened<PanelDiplomacy>();
    ASSERT_TRUE(relations);
    EXPECT_THAT(Text(relations->Panel), HasSubstr("Now you are enemies."));
    Click(relations, "OnCloseClick");

    // The plan has the same owner as the unit above but another name, so "Bob" shows that the name
    // is read from the plan and not remembered for the owner.
    const auto plan = Object::Make("plan")->Add<FacilityTempItem>();
    plan->_roleId = Foe;
    plan->_roleName = "Bob";
    Selector::Instance()->TurnTo({._weaponType = 2501, ._armyType = 501, ._plan = plan});
    Settle();
    Press(AddFriend);
    EXPECT_EQ(server.Last<LobbyAddFriendByPushReq>()->targetRoleName(), "Bob");
}

TEST_F(PanelOrdersTest, BuildingsTakeOrdersAlsoWhileThePlayerLooksElsewhere)
{
    EnterAttr camp = Unit(Id(Me, 8), {Meadow.x + 40, Meadow.z + 40}, 2001);
    // The state is a bit mask, so the enum value serves as a bit position.
    camp.objAttr.curState.value = 1 << MapObjState::RUIN;
    const EnterAttr city = Unit(Id(Me, 9), {Meadow.x, Meadow.z + 40}, 2005);
    Enter({camp, city});
    for (const auto& [id, command] :
         {std::pair{camp.id, CommandId::Rebuild}, std::pair{city.id, CommandId::GangMiracleCreate}}) {
        Select(id);
        // Leaving has to follow the selection, since Select can only find units still in view.
        Tell(MoveToLeave::Data{.leaveList = {id}});
        CommandManager::Instance()->InvokeCmd(command);
        ASSERT_TRUE(IsOpen<PanelConsumeDialog>()) << command;
        // Without this, the dialog of the first building would satisfy the check for the second.
        UIManager::Instance()->RemovePopupPanel<PanelConsumeDialog>();
    }
}

// The nearest that can go, and the one that is tapped.
TEST_F(PanelOrdersTest, AnArmyIsSentToTakeARuin)
{
    constexpr int32_t Capture = 10, City = 2005, Infantry = 1001, Tank = 1003, Scout = 1002;
    EnterAttr ruin = Unit(Id(Foe, 7), {Meadow.x, Meadow.z}, City);
    ruin.objAttr.curState.value = 1 << MapObjState::RUIN;
    Enter({ruin});
    // The ruin stands at Meadow, so the x offset, sign dropped, is the distance to it.
    const auto army = [](int32_t instance, int32_t weapon, float x, int32_t show = 0, int32_t state = 0) {
        return Share(GroupArmy{.id = Id(Me, instance),
                               .weapType = weapon,
                               ._name = "Army " + std::to_string(instance),
                               .level = 3,
                               .pos = {Meadow.x + x, Meadow.z},
                               .state = state,
                               .armyState = {.show = {.type = show}}});
    };
    const auto open = [&](std::vector<Shared<GroupArmy>> armies) {
        Select(ruin.id);
        Press(Capture);
        EXPECT_EQ(server.Last<ArmyListGroupArmyListReq>()->id, -1);
        // This army is a tank at distance 1 and would head the list if the window took replies for
        // other ids than the -1 it asked for.
        Tell(ArmyListGroupArmyListRes::Data{.id = 2, .armies = {army(90, Tank, 1)}}); // a group, for the troop list
        Tell(ArmyListGroupArmyListRes::Data{.id = -1, .armies = armies});
        return Opened<PanelCaptureMain>();
    };
    // Armies 3 and 4 drop out by weapon type, 6 because it is loading and 7 because it is
    // occupying. The rest are sorted by true distance: 130, 199, 700, 1000. They show as 1, 1, 7,
    // 10, in hundreds rounded down. Army 2 is listed before Army 10 here, so sorting by the shown
    // number could leave those two in the wrong order.
    const std::vector armies{army(1, Tank, 700),
                             army(2, Infantry, 199),
                             army(3, Scout, 10),
                             army(4, 9999, 10),
                             army(5, Tank, -1000),
                             army(6, Tank, 20, ArmyShowInfo::BeLoading),
                             army(7, Tank, 30, 0, 1 << MapObjState::Occupying),
                             army(10, Tank, 130)};
    auto window = open(armies);
    ASSERT_TRUE(window);
    EXPECT_EQ(Texts(window->GItemList), (Lines{"3  Army 10  1  Distance", "3  Army 2  1  Distance",
                                               "3  Army 1  7  Distance", "3  Army 5  10  Distance"}));
    Picture("capture.png");
    // Rows count from zero, so index 2 is Army 1, not the nearest one; the request must name the
    // tapped army.
    ClickItem(window->GItemList, 2);
    Click(window, "OnCaptrueClick");
    Settle();
    EXPECT_EQ(server.Last<OccupyReq>()->srcid, Id(Me, 1));
    EXPECT_EQ(server.Last<OccupyReq>()->dstid, ruin.id);
    EXPECT_FALSE(IsOpen<PanelCaptureMain>());

    EXPECT_FALSE(open({armies[2], army(6, Tank, 20, ArmyShowInfo::BeLoading)})) << "the player is told why";
    UIManager::Instance()->RemovePopupPanel();
    EXPECT_FALSE(open({armies[2]})) << "a scout takes nothing";
    // The one request is the earlier capture; neither attempt without a fit army sent another.
    EXPECT_EQ(server.Count<OccupyReq>(), 1);
}
