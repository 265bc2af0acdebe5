/*
 * Plays the policy panel from the battle screen down to the requests that leave for the server.
 * The tests put a policy map into the server's answer, open the list with the screen's click and
 * then tap entries. A policy that needs a target waits for a tap on the map and a commit, and the
 * commit asks for a usability check before anything is applied. The tests also cover the ways out
 * of that waiting: cancelling, opening another page and committing without a place.
 */
#include "client/battle/policies/PanelPolicesBarItem.h"
#include "client/battle/policies/PanelPolicy.h"
#include "client/battle/policies/PanelPolicyAnim.h"
#include "client/battle/policies/PanelSelectToReleasePolicy.h"
#include "protocol/messages/ls/facilities_nuclear.h"
#include "protocol/messages/ls/mission.h"
#include "tests/fixtures/InBattle.h"

class PoliciesTest : public InBattle {
protected:
    // The answer has to be registered before the click, because the click opens the list that is
    // read from it. The beans carry nothing but their id, which is enough for entries that can be
    // tapped.
    Ref<PanelPolicy> ShowPolicies(std::initializer_list<int32_t> ids)
    {
        UpdatePolicyMapRep::Data state;
        for (const int32_t id : ids)
            state.policyMap[id] = Share(LCPolicyBean{.policyId = id});
        server.Answer<UpdatePolicyMapReq>(state);
        Click(&Screen(), "OnPolicyClick");
        return In<PanelPolicy>(Screen().Policy);
    }
    // He taps the same place once more, and then the first policy.
    void ExpectToStay(const Ref<PanelPolicy>& bar)
    {
        // The pause is short, so the second tap still belongs to the same quick gesture, though
        // the list may now lie under the finger. It must neither choose an entry nor close the
        // list. The ordinary click afterwards shows that the entries do react.
        Pass(0.2);
        TapAgain();
        EXPECT_EQ(Page("state"), "policy");
        EXPECT_FALSE(bar->IsSelectPosition());
        ClickItem(bar->ItemList, 0);
        EXPECT_TRUE(bar->IsSelectPosition());
    }
};

TEST_F(PoliciesTest, APolicyTakesItsPlaceFromTheMap)
{
    constexpr int64_t ForEver = std::numeric_limits<int64_t>::max();
    UpdatePolicyMapRep::Data state;
    // Policy 4 goes in before policy 1, yet policy 1 is expected in the first row, and 99 gets no
    // row at all. The 30 in lastUseTime is what the second row shows as 30S.
    state.policyMap[4] = Share(LCPolicyBean{.policyId = 4, .time = ForEver, .lastUseTime = 30});
    state.policyMap[1] = Share(LCPolicyBean{.policyId = 1, .time = ForEver});
    state.policyMap[99] = Share(LCPolicyBean{.policyId = 99});
    server.Answer<UpdatePolicyMapReq>(state);
    Click(&Screen(), "OnPolicyClick");
    const auto bar = In<PanelPolicy>(Screen().Policy);
    Tell(NotifyCurrPolicyPoint::Data{.currPolicyPoint = 3});
    EXPECT_EQ(Texts(bar->ItemList), (Lines{"Barrage  3", "Paratroopers  4  30S"}));
    const auto cooling = In<PanelPolicesBarItem>(bar->ItemList->GetChild(1).As<ui::Container>());
    const Rect countdown = cooling->CDTimeText->OnStage();
    // The stage's y grows downwards, so the lower edge of the countdown may at most touch the
    // upper edge of the name.
    EXPECT_LE(countdown.y + countdown.height, cooling->NameText->OnStage().y) << "it covers the name";
    Picture("policies.png");
    // This entry is cooling down and shows 4 where only 3 points were told, so the tap must not
    // begin the search for a place.
    ClickItem(bar->ItemList, 1);
    EXPECT_FALSE(bar->IsSelectPosition());

    ClickItem(bar->ItemList, 0);
    ASSERT_TRUE(bar->IsSelectPosition());
    const auto release = In<PanelSelectToReleasePolicy>(bar->ReleaseCom);
    // A commit without a place ends the attempt: the player gets a notice, the server hears
    // nothing, and the page falls back to plain. That is why the list is opened again below.
    Click(release, "OnCommitClick");
    EXPECT_EQ(TakeNotice(), "You have not chosen a place.");
    EXPECT_EQ(server.Count<CheckPolicyUsabilityReq>(), 0);
    EXPECT_EQ(Page("state"), "plain");

    Click(&Screen(), "OnPolicyClick");
    ClickItem(bar->ItemList, 0);
    // The map lies in x and z, while the request has a flat position: its y carries the z of the
    // world, here that of the meadow plus 30.
    const Vector3 place = Meadow + Vector3(20, 0, 30);
    TapMap(place);
    EXPECT_EQ(Page("state"), "policy");
    Picture("policy_release.png");
    // The commit sends only the check; the release follows from its answer. So the answer must be
    // there before the click, or there would be no ApplyPolicyReq to look at.
    server.Answer<CheckPolicyUsabilityReq>(CheckPolicyUsabilityRep::Data{});
    Click(release, "OnCommitClick");
    const auto sent = server.Last<ApplyPolicyReq>();
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->id, 1);
    EXPECT_NEAR(sent->position.x, place.x, 1);
    EXPECT_NEAR(sent->position.y, place.z, 1);
    EXPECT_TRUE(Scene::Get<PanelPolicyAnim>());
    TapMap({Meadow.x, 0, Meadow.z});
    EXPECT_FALSE(Selector::Instance()->Selections().empty()) << "the notice is in nobody's way";
    Picture("policy_released.png");
    // An answer that comes twice releases nothing more.
    Tell(CheckPolicyUsabilityRep::Data{});
    EXPECT_EQ(server.Count<ApplyPolicyReq>(), 1);
    Pass(2);
    EXPECT_FALSE(Scene::Get<PanelPolicyAnim>());
}

TEST_F(PoliciesTest, TroopsInFrontOfACityLeaveItToThePolicy)
{
    EnterAttr city = Unit(Id(Me, 9), {Meadow.x, Meadow.z}, 2005);
    city._name = "Highfort";
    Enter({city});
    UpdatePolicyMapRep::Data state;
    state.policyMap[2] = Share(LCPolicyBean{.policyId = 2, .time = std::numeric_limits<int64_t>::max()});
    server.Answer<UpdatePolicyMapReq>(state);
    Click(&Screen(), "OnPolicyClick");
    // The points arrive after the list is open, and the entry has to become usable without opening
    // it again.
    Tell(NotifyCurrPolicyPoint::Data{.currPolicyPoint = 9});
    const auto bar = In<PanelPolicy>(Screen().Policy);
    ClickItem(bar->ItemList, 0);
    TapMap(Meadow);
    // The city's name in the prompt tells that the tap on the meadow was taken for the city
    // standing there.
    const std::string prompt = Text(In<PanelSelectToReleasePolicy>(bar->ReleaseCom)->PromptText);
    EXPECT_NE(prompt.find("Highfort"), std::string::npos) << prompt;
}

TEST_F(PoliciesTest, AnotherPageEndsTheSearchForATarget)
{
    const auto bar = ShowPolicies({1});
    ClickItem(bar->ItemList, 0);
    TapMap(Meadow);
    // Leaving for another page must give the taps back to the selection. Otherwise the next tap on
    // the map would still be taken as a place for the policy.
    Click(&Screen(), "GMoreFuncBtn");
    EXPECT_FALSE(bar->IsSelectPosition());
    TapMap({Meadow.x, 0, Meadow.z});
    EXPECT_FALSE(Selector::Instance()->Selections().empty());
}

TEST_F(PoliciesTest, APolicyWithoutATargetIsReleasedByTheTapOnIt)
{
    const auto bar = ShowPolicies({3});
    server.Answer<CheckPolicyUsabilityReq>(CheckPolicyUsabilityRep::Data{});
    ClickItem(bar->ItemList, 0);
    // One tap runs through check and release, since the answer to the check is already waiting,
    // and no place is ever asked for.
    EXPECT_EQ(server.Count<ApplyPolicyReq>(), 1);
    EXPECT_FALSE(bar->IsSelectPosition());
}

TEST_F(PoliciesTest, WhoTapsTwiceToSeeThemUsesNone)
{
    ExpectToStay(ShowPolicies({1, 4}));
}

TEST_F(PoliciesTest, WhoCancelsOneTwiceUsesNoOther)
{
    const auto bar = ShowPolicies({1, 4, 5, 8, 9});
    ClickItem(bar->ItemList, 0);
    ASSERT_TRUE(bar->IsSelectPosition());
    // Cancelling leads back to the list and not to the plain page, so the same place can be tapped
    // again while entries are showing.
    Click(In<PanelSelectToReleasePolicy>(bar->ReleaseCom), "OnCancelClick");
    ExpectToStay(bar);
}
