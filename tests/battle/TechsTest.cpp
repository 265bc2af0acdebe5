/*
 * Covers technologies from the choice of a tree to the skills they give in battle. The tests
 * prepare answers on a fake server, work the windows by clicks, and then look at the screen, the
 * last request sent or the commands offered. Research reaches the units in two ways: the server
 * tells of it unasked, or the client asks for it. Answers must be in place before the click or
 * window that asks. Waits are chosen around the times the server gives, which are in milliseconds,
 * while Pass takes seconds.
 */
#include "client/battle/hud/commands/PanelCommands.h"
#include "client/battle/policies/PanelPolicyCardUse.h"
#include "client/battle/policies/PanelPolicyCardUseItem.h"
#include "client/battle/situation/PanelPlayDescMain.h"
#include "client/battle/techs/PanelBattleTechLabItem.h"
#include "client/battle/techs/PanelBattleTechTreeMain.h"
#include "client/battle/techs/PanelStudySuccessDialog.h"
#include "client/battle/techs/PanelTechTreeSelectMain.h"
#include "client/session/battlefield/BattleSkills.h"
#include "client/session/reports/Monitor.h"
#include "client/technology/trees/PanelTechTreeMain.h"
#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/goods/PanelTitleResource.h"
#include "config/GoodType.h"
#include "config/tables/shop.h"
#include "config/tables/skill.h"
#include "protocol/messages/ls/battletechtrees.h"
#include "tests/fixtures/InBattle.h"

#include <gmock/gmock.h>

using testing::HasSubstr;

class TechsTest : public InBattle {
protected:
    TechsTest() { Object::Make("SessionPlayer")->Add<SessionPlayer>(); }

    // Of the ground forces: the first gives infantry a skill, the last needs the tree of the tankers.
    enum Tech { Repel = 1101, Armour, Scouts, Decimate = 1201 };
};

TEST_F(TechsTest, ATreeIsChosenForTheBattle)
{
    server.Answer<LobbyTechTreesReq>(LobbyTechTreesRep::Data{.techNum = {{1, 20}, {2, 33}}});
    const auto window = Open<PanelTechTreeSelectMain>();
    ClickItem(window->TechTreeList, 1);
    // The answer of the lobby doesn't make a choice of it.
    server.Send(LobbyTechTreesRep::Data{.techNum = {{3, 7}}});
    Settle();
    EXPECT_EQ(window->Panel->GetController("Technology reset")->GetSelectedIndex(), 0);
    EXPECT_THAT(Texts(window->TechTreeList)[2], HasSubstr("Gunners (7)"));
    Picture("battle_tree_choice.png");

    // The request stays unanswered, so the window can't be closing because of a reply.
    server.Ignore<SyncTechTreesReq>();
    Click(window, "OnClickBtnConfirmClick");
    EXPECT_FALSE(IsOpen<PanelTechTreeSelectMain>()) << "at once";
    // A refusal comes when the window is already gone. It has to show as a notice and leave the
    // battle without a chosen tree.
    Tell(SyncTechTreesRep::Data{.code = 1302});
    EXPECT_EQ(TakeNotice(), "You don't have enough money.");
    EXPECT_EQ(Screen().SelectedTechType, 0);

    // Then he reads, once, how it is played here.
    Pass(0.1);
    ASSERT_TRUE(IsOpen<PanelPlayDescMain>());
    UIManager::Instance()->RemovePopupPanel();

    // This time the server confirms type 2, and the choice takes hold only with that answer.
    server.Answer<SyncTechTreesReq>(SyncTechTreesRep::Data{.type = 2});
    const auto second = Open<PanelTechTreeSelectMain>();
    ClickItem(second->TechTreeList, 1);
    Click(second, "OnClickBtnConfirmClick");
    EXPECT_EQ(Screen().SelectedTechType, 2);

    // Whoever has chosen looks at a tree with a tap.
    ClickItem(Open<PanelTechTreeSelectMain>()->TechTreeList, 1);
    EXPECT_TRUE(IsOpen<PanelTechTreeMain>());
    UIManager::Instance()->RemovePopupPanel();
    // The same wait as after the first attempt, so the description would have had time to open
    // again.
    Pass(0.1);
    EXPECT_FALSE(IsOpen<PanelPlayDescMain>());

    // Another choice costs gems.
    server.Answer<ChooseTechTreesDiamondReq>(ChooseTechTreesDiamondRep::Data{.diamond = 50, .type = 2});
    server.Answer<ChooseTechTreesReq>(ChooseTechTreesRep::Data{});
    const auto again = Open<PanelTechTreeSelectMain>();
    Click(again, "OnClickBtnConfirmClick");
    EXPECT_EQ(Screen().SelectedTechType, 2);
    Click(Opened<PanelConsumeDialog>(), "ConfirmBtn");
    EXPECT_EQ(Screen().SelectedTechType, 0);
    EXPECT_EQ(again->Panel->GetController("Technology reset")->GetSelectedIndex(), 0);
}

TEST_F(TechsTest, TheMakersHearThatTheWindowIsClosedAndThenWhichTreeItWas)
{
    // Keeps the names of the events in the order they come, since the order is what the test is
    // about.
    struct : AnalyticsService {
        void Track(const std::string& event, const ReportValues&) override { events.push_back(event); }
        Lines events;
    } reports;
    const auto window = Open<PanelTechTreeSelectMain>();
    ClickItem(window->TechTreeList, 1);
    // The recorder is put in after the window has opened and a tree was tapped, so only the events
    // of the confirming click are caught. It lives on the stack and must be taken out again before
    // the test ends.
    AnalyticsService::Set(&reports);
    Monitor::IsInit = true;
    Click(window, "OnClickBtnConfirmClick");
    AnalyticsService::Set(nullptr);
    EXPECT_EQ(reports.events, (Lines{"e_closeTechTreeSelect", "e_techTreeSelect"}));
}

TEST_F(TechsTest, HoweverMuchTheCityHasTheCrystalsCanBeReadAndTheWindowClosed)
{
    PlayerManager::MainPlayer()._crystal = 1'234'567;
    PlayerManager::MainPlayer()._money = 1'234'567;
    PlayerManager::MainPlayer().setDiamond(1'234'567);
    server.Answer<SelectBattleTechTreesReq>(BattleTechTreesRep::Data());
    float widths[2];
    // Runs once with tiny stocks and once with 10200 of each, the crystals being the same both
    // times. Any difference in the width of the crystal text then comes from the other goods.
    for (const int32_t stored : {1, 10200}) {
        // The hook stays set after this round of the loop, so it takes the number by value and
        // builds a new city each time it is asked.
        PlayerState::AskSelectedCity = [stored] {
            CityInfo city;
            for (const int32_t goods : {GT_PEOPLE, GT_STEEL, GT_OIL, GT_RUBBER})
                city.resMap[goods] = Share(ResInfo{.num = stored});
            return Share(city);
        };
        const auto window = Open<PanelBattleTechTreeMain>(0);
        // The comparison serves as an index: 1 goes to the first place and 10200 to the second.
        widths[stored > 1] = window->TitleResourceCom->Owner().Get<PanelTitleResource>()->CrystalText->GetWidth();
        constexpr float CloseButton = 88;
        // The right edge of the bar, plus the room for the button, must still lie within the
        // panel.
        const float end = window->TitleResourceCom->GetX() + window->TitleResourceCom->GetWidth();
        EXPECT_LE(end + CloseButton, window->Panel->GetWidth()) << "there is no way out";
        Picture("battle_techs_rich.png");
        Click(window, "OnCloseClick");
    }
    EXPECT_EQ(widths[0], widths[1]);
}

TEST_F(TechsTest, ResearchOnABattlefield)
{
    PlayerManager::MainPlayer()._level = 2;
    PlayerManager::MainPlayer()._crystal = 40;
    // One technology of the first branch is already researched, which is the 1 in the tab's label.
    // The same object is changed and sent again further down as the research goes on.
    BattleTechTreesRep::Data techs{.battleTechTreesMap = {{Armour, 1}},
                                   .hasSecondTree = false,
                                   .openSlot = 20,
                                   .lableCrystal1 = 2,
                                   .lobbyTechTreeType = 1,
                                   .battleTechBranchMap = {{1, 1}}};
    server.Answer<SelectBattleTechTreesReq>(techs);
    const auto window = Open<PanelBattleTechTreeMain>(0);
    EXPECT_THAT(Text(window->TabCom), HasSubstr("Ground forces (1)"));
    EXPECT_EQ(window->GNameLabel->GetText(), "Repel");
    Picture("battle_techs.png");
    ui::Scroll& tree = *window->GLayerList->GetScroll();
    // The tree is scrolled first, because a position of 0 after the change of tab would otherwise
    // prove nothing.
    tree.SetPosition({0, 100});
    EXPECT_GT(tree.GetPosition().y, 0);
    Click(window->TabCom->GetChild(1));
    EXPECT_NE(window->GNameLabel->GetText(), "Repel");
    EXPECT_EQ(tree.GetPosition().y, 0);
    Click(window->TabCom->GetChild(0));
    // The second laboratory is not open yet. Buying it goes through the crystal dialog, and the
    // request is sent once that is confirmed.
    Click(window->GLabList->GetChild(1)->Owner().Get<PanelBattleTechLabItem>(), "OnPurchaseClick");
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    EXPECT_TRUE(server.Last<OpenSecondLableReq>());

    // Each layer of the tree holds a list of its own, so a technology is found by layer and then
    // by place. It is looked up on every call, after the window may have been refilled.
    const auto items = [&](int layer) {
        return window->GLayerList->GetChild(layer).As<ui::Container>()->GetChild("GItemList").As<ui::List>();
    };
    // A technology with an unmet condition is tapped first, so that its text has to vanish when
    // the next one is shown.
    ClickItem(items(2), 0);
    EXPECT_TRUE(IsShown(window->GConditionText));
    ClickItem(items(1), 0);
    EXPECT_EQ(window->GNameLabel->GetText(), "Decimate");
    EXPECT_FALSE(IsShown(window->GConditionText)) << "that was about the one before";
    Picture("battle_tech_of_tankers.png");
    Click(window, "OnStudyConsumeCrystalClick");
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    ASSERT_TRUE(server.Last<UnlockBattleTechTreesReq>());
    EXPECT_EQ(server.Last<UnlockBattleTechTreesReq>()->id, Decimate);

    // Decimate now occupies the laboratory for 3000 ms. Trying to begin another one ends in a
    // notice, though the crystal dialog was confirmed.
    techs.lable1 = Decimate, techs.time1 = 3000;
    Tell(techs);
    Picture("battle_techs_lab.png");
    ClickItem(items(0), 0);
    Click(window, "OnStudyConsumeCrystalClick");
    Click(Opened<PanelConsumeCrystalDialog>(), "OnConfirmClick");
    EXPECT_EQ(TakeNotice(), "All laboratories are busy.");

    // Finishing early would cost crystals. The dialog is closed without confirming, so the
    // research has to end by time.
    Click(window->GLabList->GetChild(0)->Owner().Get<PanelBattleTechLabItem>(), "OnFinishedClick");
    ASSERT_TRUE(IsOpen<PanelConsumeCrystalDialog>());
    UIManager::Instance()->RemovePopupPanel();
    // The new answer, with the laboratory empty and Decimate researched, is ready before the time
    // runs out. Four seconds cover the 3000 ms, and the success dialog must open without any
    // click.
    techs.lable1 = 0, techs.battleTechTreesMap[Decimate] = 1;
    server.Answer<SelectBattleTechTreesReq>(techs);
    Pass(4);
    ASSERT_TRUE(IsOpen<PanelStudySuccessDialog>());
    EXPECT_EQ(Opened<PanelStudySuccessDialog>()->GNameText->GetText(), "Decimate");
    Picture("battle_tech_done.png");
    Click(Opened<PanelStudySuccessDialog>()->Panel);
    EXPECT_FALSE(IsOpen<PanelStudySuccessDialog>()) << "a tap anywhere will do";
}

TEST_F(TechsTest, ResearchCanBeginOnceTheCapitalHasTheGoods)
{
    // Sends the player's whole state with a given stock of steel in the capital. Oil stays at
    // 1000, so steel alone decides.
    const auto fill = [this](int32_t steel) {
        const auto stock = [](int32_t num) { return Share(ResInfo{.num = num}); };
        Tell(SynRoleInfo::Data{
            .roleId = Me,
            .level = 2,
            .capitalId = 9,
            .cities = {Share(CityInfo{.id = Id(Me, 9), .resMap = {{GT_STEEL, stock(steel)}, {GT_OIL, stock(1000)}}})}});
    };
    // The capital is named by its instance, 9, which has to match the id in both messages.
    Tell(SynCityList::Data{.roleId = Me, .cities = {Share(CityAttr{.id = Id(Me, 9)})}});
    fill(199);
    server.Answer<SelectBattleTechTreesReq>(BattleTechTreesRep::Data());
    const auto window = Open<PanelBattleTechTreeMain>(0);
    const auto state = [&] { return window->Panel->GetController("Contro_State")->GetSelectedPage(); };
    EXPECT_EQ(state(), "lacking");
    // 199 steel was one too few. The window is already open, so it must notice the new stock
    // itself and change its page.
    fill(200);
    EXPECT_EQ(state(), "ready");

    Click(window, "OnStudyConsumeResClick");
    EXPECT_TRUE(server.Last<UnlockBattleTechTreesReq>());
}

// Three units, one of which recovers: two requests.
TEST_F(TechsTest, UnitsUseTheSkillThatATechnologyGives)
{
    constexpr int32_t Skill = 13, Command = 125;
    Enter({Unit(Id(Me, 3), {Meadow.x + 5, Meadow.z})});
    Tell(BattleTechTreesRep::Data{.battleTechTreesMap = {{Decimate, 1}}});
    // Unit 2 has 5000 ms to wait, so with all three selected the requests are those of units 1 and
    // 3.
    Tell(UserSkillRep::Data{.instanceId = 2, .skillMap = {{Skill, 5000}}});
    Selector::Instance()->SelectAllVisibleTroops();
    Settle();
    CommandManager::Instance()->InvokeCmd(Command);
    Settle();
    EXPECT_EQ(server.Count<UserSkillReq>(), 2);
    EXPECT_EQ(server.Last<UserSkillReq>()->skillId, Skill);
    // The skill needs no target, so the command must not remain running after the requests are
    // sent.
    EXPECT_EQ(CommandManager::Instance()->RunningCommandId(), 0);
    Picture("battle_skill.png");

    Select(1);
    Picture("battle_skill_of_one.png");
    // Counts the buttons by their height on the stage. The map is sorted, so its last entry is the
    // row with the largest y, which must hold more than one button.
    std::map<float, int> lines;
    for (int i = 0; i < PanelCommands::Instance()->ItemList->CountChildren(); i++)
        lines[PanelCommands::Instance()->ItemList->GetChild(i)->OnStage().y]++;
    EXPECT_GT(lines.rbegin()->second, 1) << "its skill hangs alone below twelve commands";
}

TEST_F(TechsTest, ASkillGetsReadyAlsoWhileItsButtonIsHidden)
{
    constexpr int32_t Skill = 13, Command = 125;
    Tell(BattleTechTreesRep::Data{.battleTechTreesMap = {{Decimate, 1}}});
    Select(1);
    Tell(UserSkillRep::Data{.instanceId = 1, .skillMap = {{Skill, 5000}}});
    // Finds the button anew by its name, the number of the command, so that no reference to an
    // earlier button is kept while the panel is hidden and shown.
    const auto recovers = [] {
        const auto button = PanelCommands::Instance()->ItemList->GetChild<ui::Container>(std::to_string(Command));
        return button->GetController("IsCooldown")->GetSelectedIndex() == 1;
    };
    EXPECT_TRUE(recovers());
    // The waits add up: after 2 seconds the 5000 ms are still running, after 4 more they are over.
    // The button is hidden during both, so the time must not depend on its being drawn.
    for (const bool isReady : {false, true}) {
        Screen().SetState(BattleScreen::State::Policy);
        Pass(isReady ? 4 : 2);
        Screen().SetState(BattleScreen::State::Plain);
        Settle();
        EXPECT_EQ(recovers(), !isReady);
    }
}

// Looks at the buttons really shown, which carry the command's number as their name, and not at
// what the command manager would offer.
static bool IsOffered(int32_t command)
{
    const auto& items = PanelCommands::Instance()->ItemList;
    for (int i = 0; i < items->CountChildren(); i++)
        if (items->GetChild(i)->GetName() == std::to_string(command)) return true;
    return false;
}

TEST_F(TechsTest, UnitsAreOfferedANewSkill)
{
    constexpr int32_t Command = 125;
    // Asked before the technology is known, so that the button seen later must come from the
    // message.
    Select(1);
    EXPECT_FALSE(IsOffered(Command));
    Tell(BattleTechTreesRep::Data{.battleTechTreesMap = {{Decimate, 1}}});
    // Another unit is selected after the news, so the panel builds its commands for a new
    // selection.
    Select(2);
    EXPECT_TRUE(IsOffered(Command));
    Selector::Instance()->TurnTo(PickInfo::Of(*Find(Id(Foe))));
    Settle();
    EXPECT_FALSE(IsOffered(Command)) << "an enemy's tank takes no orders";
}

TEST_F(TechsTest, ASkillResearchedOverALostConnectionIsOffered)
{
    constexpr int32_t Command = 125;
    server.Answer<SelectBattleTechTreesReq>(BattleTechTreesRep::Data());
    BattleSkills::Instance()->RequestResearchedBattleTechs(); // as the battle begins
    Settle();
    // The answer changes before the connection is restored and nothing is told unasked. The skill
    // can only become known if the client asks again after it reconnects.
    server.Answer<SelectBattleTechTreesReq>(BattleTechTreesRep::Data{.battleTechTreesMap = {{Decimate, 1}}});
    Reconnect();
    Pass(31);
    Enter({Unit(Id(Me, 1), {Meadow.x, Meadow.z})});
    Select(1);
    EXPECT_TRUE(IsOffered(Command));
}

TEST_F(TechsTest, OnlyThoseWhomATechnologyNamesGainItsSkill)
{
    enum { Infantry = 1001, ScoutCar = 1002 };
    // Repel names infantry, so type 1001 gets exactly one command and the scout car none, although
    // both belong to the same player.
    Tell(BattleTechTreesRep::Data{.battleTechTreesMap = {{Repel, 1}}});
    EXPECT_EQ(BattleSkills::Instance()->GetSkillCmdsByWeaponType(Infantry).size(), 1u);
    EXPECT_TRUE(BattleSkills::Instance()->GetSkillCmdsByWeaponType(ScoutCar).empty());
}

TEST_F(TechsTest, CardsBringPolicyPoints)
{
    Content::SetRows<TLobbyShop>({{.id = 8087, .originalPrice = 50}});
    // One kind of request opens the window, uses a card and buys one, so this answer serves all
    // three. Two cards of 8086 are owned, while 8087 is known only from the shop.
    server.Answer<CheckPolicyItemReq>(
        CheckPolicyItemRep::Data{.goodsMap = {{8086, 2}}, .policyNum = 3, .maxPolicyNum = 10});
    const auto window = Open<PanelPolicyCardUse>();
    EXPECT_FALSE(server.Last<CheckPolicyItemReq>()->diamond);
    EXPECT_THAT(Text(window->SliderOwnCard), HasSubstr("3"));
    Picture("policy_cards.png");
    Click(window->ItemList->GetChild(0)->Owner().Get<PanelPolicyCardUseItem>(), "OnUseBtnClick");
    EXPECT_EQ(server.Last<CheckPolicyItemReq>()->goodsId, 8086);
    EXPECT_FALSE(server.Last<CheckPolicyItemReq>()->diamond);
    // Buying asks for consent first. What sets it apart in the request is the diamond flag, which
    // stays false when an owned card is used.
    Click(window->ItemList->GetChild(1)->Owner().Get<PanelPolicyCardUseItem>(), "OnPurchaseBtnClick");
    Click(Opened<PanelConsumeDialog>(), "ConfirmBtn");
    EXPECT_EQ(server.Last<CheckPolicyItemReq>()->goodsId, 8087);
    EXPECT_TRUE(server.Last<CheckPolicyItemReq>()->diamond);
}

TEST_F(TechsTest, ADivedSubmarineIsOfferedAnAmbushOnceItsCrewHasRested)
{
    constexpr int32_t Skill = 11;
    // Asks the command manager directly, so the result doesn't depend on the panel's buttons.
    const auto isOffered = [] {
        constexpr int32_t Command = 49;
        return std::ranges::count(CommandManager::Instance()->Offered(), Command, &CommandType::id) > 0;
    };
    EnterAttr boat = Unit(Id(Me, 3), {Meadow.x + 5, Meadow.z}, 1202);
    // The bit for diving is added to the state the unit already has, before it enters, so the boat
    // is under water from the start.
    boat.objAttr.curState.value |= 1 << MapObjState::SpecialBehavior1;
    Enter({boat});
    Tell(UserSkillRep::Data{.instanceId = 3, .skillMap = {{Skill, 5000}}});
    Select(3);
    EXPECT_FALSE(isOffered());
    // Six seconds outlast the 5000 ms of recovery. The selection isn't touched meanwhile, so the
    // offer has to change by itself.
    Pass(6);
    EXPECT_TRUE(isOffered());
}
