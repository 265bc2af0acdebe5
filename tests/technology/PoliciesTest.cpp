/*
 * Plays through the policy window against a scripted lobby. The fixture holds one tree, in which
 * Barrage is known, and gives it as the answer to the window's request; the tests read the state
 * of the chosen policy from a controller's page. To move on they change the tree and hand it over
 * again, as the answer for the next opening or as a message to the open window.
 */
#include "client/technology/policies/PanelPolicyMain.h"
#include "config/tables/policy.h"
#include "tests/technology/TechnologyTest.h"

using testing::HasSubstr;

class PoliciesTest : public TechnologyTest {
protected:
    enum Policy { Barrage = 1, Cover, Bonds, Paratroopers, Night = 10 };

    PoliciesTest()
    {
        tree = {.knownPolicies = {Share(LobbyPolicyBean{.policyId = Barrage})}, .resetMoney = 40, .initPolicyPoint = 8};
        server.Answer<LobbyShowPolicyTreeReq>(tree);
    }
    static std::string Page(const Ref<PanelPolicyMain>& window, const char* controller)
    {
        return window->Panel->GetController(controller)->GetSelectedPage();
    }
    // One of a group of three.
    void Choose(const Ref<PanelPolicyMain>& window, int group, int policy)
    {
        ClickItem(window->GenernalPolicyList->GetChild(group).As<ui::Container>()->GetChild("ItemList").As<ui::List>(),
                  policy);
    }

    LobbyShowPolicyTreeRep::Data tree;
};

TEST_F(PoliciesTest, OneOfThreeIsLearned)
{
    const auto window = Open<PanelPolicyMain>(false);
    Picture("policy_tree.png");
    EXPECT_EQ(Page(window, "Contr_GeneralTactic_State"), "learned");
    // Barrage of this group is known, so its neighbour can't be learned any more and shows as
    // "other".
    Choose(window, 0, 1);
    EXPECT_EQ(Page(window, "Contr_GeneralTactic_State"), "other");
    Choose(window, 3, 0);
    EXPECT_EQ(Page(window, "Contr_GeneralTactic_State"), "locked");
    // With three to a group, the first of the second group has the id 1 * 3 + 1 = 4, Paratroopers.
    Choose(window, 1, 0);
    EXPECT_EQ(Page(window, "Contr_GeneralTactic_State"), "can");

    // What is learned is what was asked for, wherever the player looks meanwhile.
    server.Answer<LobbyLearnPolicyReq>(LobbyLearnPolicyRep::Data());
    Click(window, "OnLearnBtnClick");
    EXPECT_EQ(server.Last<LobbyLearnPolicyReq>()->policyId, Paratroopers);
    EXPECT_EQ(Page(window, "Contr_GeneralTactic_State"), "learned");
    EXPECT_EQ(server.Count<UpdatePolicyMapReq>(), 0);
}

TEST_F(PoliciesTest, ThoseForATimeFollowTheLobby)
{
    // The opening request stays without an answer, so the timed policy can come only from the
    // message sent below.
    server.Ignore<LobbyShowPolicyTreeReq>();
    const auto window = Open<PanelPolicyMain>(false);
    window->TabCom->GetController("Contr_Tactic_Tab")->SetSelectedIndex(1);
    // 0.025 hours are 90 seconds: shown as 1M now, and over once 100 seconds have passed.
    tree.knownPolicies.push_back(Share(LobbyPolicyBean{.policyId = Night, .timeType = 1, .time = In(0.025)}));
    server.Send(tree);
    Settle();
    EXPECT_EQ(Page(window, "Contr_SpecialTactic_State"), "yes");
    EXPECT_THAT(window->TimeText->GetText(), HasSubstr("1M"));
    Picture("policy_timed.png");
    Pass(100);
    tree.knownPolicies.clear();
    server.Send(tree);
    Settle();
    EXPECT_EQ(Page(window, "Contr_SpecialTactic_State"), "no");
}

TEST_F(PoliciesTest, WhoKnowsNoneHasNothingToForgetForGems)
{
    EXPECT_TRUE(Open<PanelPolicyMain>(false)->RestBtn->IsEnabled());
    tree.knownPolicies.clear();
    server.Answer<LobbyShowPolicyTreeReq>(tree);
    EXPECT_FALSE(Open<PanelPolicyMain>(false)->RestBtn->IsEnabled());
}
