/*
 * Checks what windows do while the server is silent or late. A window is opened, time is passed
 * beyond the wait for an answer, and the requests that reached the server are counted before and
 * after. The fake server answers, ignores or sends late as each test sets it up, and this has to
 * be done before the window opens or the request goes out. Other tests look at what a waiting
 * window says, and at whether late figures end up in the wrong profile.
 */
#include "client/battle/cities/PanelChangeOwnerMain.h"
#include "client/battle/cities/PanelCityProtectMain.h"
#include "client/battle/cities/PanelMyCityMain.h"
#include "client/battle/construction/PanelFacilityBuildQueueMain.h"
#include "client/battle/emotes/PanelExpressionMain.h"
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/hud/status/PanelGangLeaderPointMain.h"
#include "client/battle/market/PanelTradeExchangeMain.h"
#include "client/battle/morale/PanelMoraleMain.h"
#include "client/battle/nuclear/PanelNuclearBuildMain.h"
#include "client/battle/nuclear/PanelNuclearCityAttack.h"
#include "client/battle/production/PanelProduceSupplyMain.h"
#include "client/battle/production/PanelProductMain.h"
#include "client/battle/situation/PanelPlotRecord.h"
#include "client/battle/situation/PanelSituationDialog.h"
#include "client/battle/techs/PanelTechTreeSelectMain.h"
#include "client/battle/transport/PanelTransportMain.h"
#include "client/battle/troops/PanelTroopLoadFactor.h"
#include "client/battle/troops/PanelTroopsMain.h"
#include "client/profile/role/PanelCharacterInfo.h"
#include "client/session/player/SessionPlayer.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/waiting/Waiting.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/lobby/officer_bag.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/ls/army_production.h"
#include "protocol/messages/ls/army_stock.h"
#include "protocol/messages/ls/army_transport.h"
#include "protocol/messages/ls/battlearrange.h"
#include "protocol/messages/ls/battlefield.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/bubble.h"
#include "protocol/messages/ls/facilities.h"
#include "protocol/messages/ls/market.h"
#include "protocol/messages/ls/nuclearcity.h"
#include "protocol/messages/ls/role.h"
#include "protocol/messages/ls/supply.h"
#include "protocol/messages/ls/view_protect.h"
#include "protocol/messages/ls/view_supply.h"
#include "tests/fixtures/InBattle.h"

class SilenceTest : public InBattle {
protected:
    // The windows need the session's player and an initialised UI manager. The loading picture is
    // taken away because no real start of the game does it here.
    SilenceTest()
    {
        Object::Make("SessionPlayer")->Add<SessionPlayer>();
        UIManager::Instance()->Init();
        UIManager::Instance()->HideLoadingBkg();
    }
    // Pairs the opening of a window with the count of the request it sends, so that one loop can
    // treat windows of different types alike.
    struct Case {
        std::function<void()> open;
        std::function<int()> countAsked;
    };
    template <class Window, class Request, class... Arguments>
    Case Of(Arguments... data)
    {
        // The arguments are copied into the first function, because it runs long after Of has
        // returned. Both functions keep a pointer to the test and must not outlive it.
        return {[=, this] { Open<Window>(data...); }, [this] { return server.Count<Request>(); }};
    }
};

// The player has seen nothing yet, and waits for it.
TEST_F(SilenceTest, WhatAWindowShowsIsAskedForAgainOnceTheServersAnswer)
{
    Select({1});
    const Case cases[] = {
        Of<PanelProductMain, ManufactureInfoReq>(),
        Of<PanelProduceSupplyMain, SupplyProductListReq>(),
        Of<PanelNuclearCityAttack, LogicNuclearOpenChooseReq>(),
        Of<PanelPlotRecord, LobbyBattlePlotRecordReq>(),
        Of<PanelSituationDialog, CheckMyFutureIncomeReq>(1),
        Of<PanelTechTreeSelectMain, LobbyTechTreesReq>(),
    };
    for (const Case& each : cases) {
        // The distance from the start of the array is the number of the case, which a failure then
        // names. It needs each to be a reference; a copy would have an address of its own.
        SCOPED_TRACE(&each - cases);
        // Counts are compared with this one, since the server's count may already hold requests
        // from before.
        const int before = each.countAsked();
        each.open();
        EXPECT_EQ(each.countAsked() - before, 1);
        Pass(31);
        UIManager::Instance()->RemovePopupPanel(); // he has read that the server is busy
        Pass(1);
        // One request from opening and one after the silence. A third would mean that the window
        // asks without end.
        EXPECT_EQ(each.countAsked() - before, 2);
        UIManager::Instance()->RemoveAllPopPanel();
        // Keeps the cases apart: a silence that soon follows another closes the window instead of
        // asking again, as the next test shows.
        Pass(60);
    }
}

// All that was open has just been asked for again.
TEST_F(SilenceTest, AWindowThatIsSilentSoonAfterAnotherCloses)
{
    // The first silence is answered by asking again. The second comes about 32 seconds later,
    // which is too soon for that, so the window closes.
    for (int windows = 0; windows < 2; windows++) {
        UIManager::Instance()->RemoveAllPopPanel();
        Pass(1);
        Open<PanelProductMain>();
        Pass(31);
    }
    EXPECT_TRUE(IsOpen<PanelConsumeDialog>()) << "he is told";
    EXPECT_FALSE(IsOpen<PanelProductMain>());
}

// Nobody has told meanwhile what changed.
TEST_F(SilenceTest, WhatIsOpenIsAskedForAfterAReconnectHoweverSoonThatFollows)
{
    Tell(SynCityList::Data{}); // he is in the battle
    Open<PanelProductMain>();
    Pass(31);
    // The answer ends the wait, so what is counted from here on comes from the reconnect and not
    // from a repetition that was still due.
    server.Answer<ManufactureInfoReq>(ManufactureInfoRes::Data{});
    UIManager::Instance()->RemovePopupPanel();
    Pass(1);
    const int before = server.Count<ManufactureInfoReq>();
    Reconnect();
    Pass(1);
    EXPECT_EQ(server.Count<ManufactureInfoReq>(), before + 1);
}

TEST_F(SilenceTest, WhoWaitsIsNotToldThatThereIsNothing)
{
    // A sentence about emptiness would be a false statement before the answer has come. The text
    // of the whole panel is searched, so the place of the sentence doesn't matter.
    const auto expectNot = [](const std::string& sentence, const auto& window) {
        EXPECT_EQ(Text(window->Panel).find(sentence), std::string::npos) << sentence;
    };
    expectNot("There is no reward for you yet.", Open<PanelSituationDialog>(1));
    expectNot("You are in no alliance.", Open<PanelGangLeaderPointMain>());
    expectNot("No troops are near this city.", Open<PanelMoraleMain>(Id(Me, 1), [] {}));
    expectNot("It belongs to no city.", Open<PanelChangeOwnerMain>(Id(Me, 4)));
    expectNot("Nobody has given anything yet.", Open<PanelNuclearBuildMain>());
    expectNot("There is nothing on offer now.", Open<PanelTradeExchangeMain>(Id(Me, 1), [] {}));
    const auto city = Open<PanelMyCityMain>(PickInfo::Of(*Find(Id(Me, 1))), nullptr);
    // The sentence about arms belongs to this page, so the window is turned to it before its text
    // is read.
    city->Panel->GetController("Contro_tab")->SetSelectedPage("arms");
    expectNot("There are no arms here.", city);
}

// With it goes the player's rank.
TEST_F(SilenceTest, TheTimeLeftOfABattleIsAskedForAgainToo)
{
    Tell(NotifyCanDeclareWin::Data{.notifyType = NotifyCanDeclareWin::NOTIFY_CLOSE});
    const int before = server.Count<LogicRankReq>();
    // Shows that the rank was asked for at all; otherwise the comparison at the end could pass on
    // a first request.
    EXPECT_GT(before, 0);
    Pass(31);
    Pass(6);
    EXPECT_GT(server.Count<LogicRankReq>(), before);
}

// A battle may know nothing of a role that isn't there.
TEST_F(SilenceTest, AProfileDoesWithoutTheFiguresOfTheBattle)
{
    server.Answer<LobbyRoleInfoReq>(LobbyRoleInfoRep::Data{._roleName = "Ann"});
    server.Ignore<ShowBattleRoleInfoReq>();
    const auto window = Open<PanelCharacterInfo>(int64_t{11}, std::string(), std::function<void()>());
    // The lobby has answered and the battle hasn't, yet the player isn't kept waiting for the
    // figures.
    EXPECT_FALSE(Waiting::IsAny());
    Pass(100);
    EXPECT_EQ(Text(window->Name), "Ann");
    // The first request and one repetition at most, even after 100 seconds of silence.
    EXPECT_LE(server.Count<ShowBattleRoleInfoReq>(), 2);
}

TEST_F(SilenceTest, AProfileHasNoFiguresOfABattleThatItsOwnerIsNotIn)
{
    server.Answer<LobbyRoleInfoReq>(LobbyRoleInfoRep::Data{._roleName = "Ann"});
    // The first element spells out its type, which the second one in plain braces takes on. Level
    // 0 stands for a role without a battle, level 3 for one with figures to show.
    for (const auto& [level, page] : {std::pair(0, "lobby"), {3, "battle"}}) {
        server.Answer<ShowBattleRoleInfoReq>(ShowbattleRoleInfoRep::Data{.dataStatistics = {.battleLevel = level}});
        const auto window = Open<PanelCharacterInfo>(int64_t{11}, std::string(), std::function<void()>());
        EXPECT_EQ(window->Panel->GetController("IsFromBattlefield")->GetSelectedPage(), page);
    }
}

// From his own profile the player can go on to another one while the battle still owes it his figures.
TEST_F(SilenceTest, AProfileTellsNobodyElsesFiguresOfTheBattle)
{
    server.Answer<LobbyRoleInfoReq>(LobbyRoleInfoRep::Data{._roleName = "Ann"});
    server.Ignore<ShowBattleRoleInfoReq>();
    const auto window = Open<PanelCharacterInfo>(int64_t{11}, std::string(), std::function<void()>());
    // From here on the lobby is silent too, so the window for role 12 is still without a name when
    // the figures asked for role 11 arrive.
    server.Ignore<LobbyRoleInfoReq>();
    window->SetData(12, "", {});
    // The late figures come before Ben's name. Were they taken for his, level 3 would turn the
    // page to the battle, as in the test above.
    server.Send(ShowbattleRoleInfoRep::Data{.dataStatistics = {.battleLevel = 3}}, NetChannelType::Battle);
    server.Send(LobbyRoleInfoRep::Data{._roleName = "Ben"});
    Settle();
    EXPECT_EQ(Text(window->Name), "Ben");
    EXPECT_EQ(window->Panel->GetController("IsFromBattlefield")->GetSelectedIndex(), 0);
}
