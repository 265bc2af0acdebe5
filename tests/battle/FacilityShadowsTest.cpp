/*
 * Tells the client of planned facilities entering, changing and leaving the view, and checks which
 * are shown, how their models are kept for later, and when a tap selects one. The fixture makes
 * one player a friend and one a foe, as that decides whose plans appear. Plans are told apart by
 * their place from west to east, so those shown together need different offsets.
 */
#include "client/battle/objects/FacilityTempItem.h"
#include "client/battle/select/TapTaker.h"
#include "client/session/scenes/Game.h"
#include "engine/Scene.h"
#include "protocol/messages/ls/battlearrange_diplomacy.h"
#include "tests/fixtures/OnMap.h"

class FacilityShadowsTest : public OnMap {
protected:
    static constexpr int64_t Friend = 8;
    static constexpr int32_t Bunker = 2501;

    FacilityShadowsTest() { Tell(SynRelationship::Data{.enemies = {Foe}, .friends = {Friend}}); }

    // One bunker, so far to the east.
    static Shared<FacilityShadowBean> Plan(int64_t owner, float east)
    {
        FacilityShadowBean plan{.roleId = owner, .armyId = Id(owner)};
        plan.shadowList = {Share(FacilityShadowItemBean{.type = Bunker, .dest = {Meadow.x + east, Meadow.z}})};
        return Share(plan);
    }
    // Of those whose plans are shown, from west to east.
    static std::vector<int64_t> Shown()
    {
        std::map<float, int64_t> owners;
        for (const auto& item : Scene::GetAll<FacilityTempItem>())
            owners[item->Owner().Position().x] = item->_roleId;
        std::vector<int64_t> shown;
        for (const auto& [place, owner] : owners)
            shown.push_back(owner);
        return shown;
    }
    void Tap(float east) { TapMap(Meadow + Vector3(east, 0, 0)); }
};
using Owners = std::vector<int64_t>;

TEST_F(FacilityShadowsTest, FriendsSeeEachOthersPlans)
{
    // The foe's plan at 40 is told like the others but never shown.
    Tell(MoveToEnter::Data{.facilityShadows = {Plan(Me, -40), Plan(Friend, 0), Plan(Foe, 40)}});
    EXPECT_EQ(Shown(), (Owners{Me, Friend}));
    const Ref<FacilityTempItem> kept = Scene::Get<FacilityTempItem>();
    Tell(ChangeViewRes::Data{.facilityShadows = {Plan(Me, -40), Plan(Friend, 20)}});
    EXPECT_EQ(Shown(), (Owners{Me, Friend}));
    EXPECT_TRUE(kept) << "what stays is not made anew";
    // Ending the friendship is enough to take the plan away; no leave message comes for it.
    Tell(RelationChange::Data{.remfriends = {Friend}});
    EXPECT_EQ(Shown(), Owners{Me});
    Tell(MoveToLeave::Data{.facilityShadows = {Plan(Me, -40)}});
    EXPECT_EQ(Shown(), Owners{});
}

// Nobody names those that were built or given up while the connection was lost.
TEST_F(FacilityShadowsTest, AfterAReconnectOnlyPlansThatTheServerShowsAreThere)
{
    Tell(MoveToEnter::Data{.facilityShadows = {Plan(Me, -40), Plan(Friend, 0)}});
    // Stands for the new connection. The player's own plan at -40 must go with it, as the next
    // message names only the friend's.
    Game::OnEnterWorld.Raise();
    Tell(MoveToEnter::Data{.facilityShadows = {Plan(Friend, 0)}});
    EXPECT_EQ(Shown(), Owners{Friend});
}

TEST_F(FacilityShadowsTest, ModelsAreUsedAgainButNobodysChoice)
{
    Tell(MoveToEnter::Data{.facilityShadows = {Plan(Me, -40)}});
    const Ref<FacilityTempItem> before = Scene::Get<FacilityTempItem>();
    const Ref<Object> model = before->Owner().Child(0);
    Tell(MoveToLeave::Data{.facilityShadows = {Plan(Me, -40)}});
    // The item is gone, but its model is merely switched off and waits for the next plan, even one
    // of another owner. It then has to be active again and stand at the new place, 20 to the east.
    EXPECT_FALSE(before);
    EXPECT_FALSE(model->IsActive());
    Tell(MoveToEnter::Data{.facilityShadows = {Plan(Friend, 20)}});
    EXPECT_EQ(Scene::Get<FacilityTempItem>()->Owner().Child(0), model);
    EXPECT_TRUE(model->IsActive());
    EXPECT_EQ(model->Position(), Meadow + Vector3(20, 0, 0));
}

TEST_F(FacilityShadowsTest, APlannedFacilityCanBeSelectedUnlessOneIsBeingPlaced)
{
    Tell(MoveToEnter::Data{.facilityShadows = {Plan(Friend, 0)}});
    Selector& selector = *Selector::Instance();
    // Takes every tap for as long as it is set, so the first one does not reach the selection.
    // Assigning an empty one below lets taps through again.
    TapTaker order({.take = [](const auto&) { return true; }});
    Tap(0);
    EXPECT_FALSE(selector.curFacilityItem()) << "an order's target";
    order = {};
    Tap(0);
    ASSERT_TRUE(selector.curFacilityItem());
    EXPECT_EQ(selector.curFacilityItem()->_armyId, Id(Friend));
    EXPECT_EQ(selector.ActiveSelection()->_weaponType, Bunker);
    // Far from the plan at 0, so this tap hits none and drops the choice.
    Tap(60);
    EXPECT_FALSE(selector.curFacilityItem());
    // With true, the plans no longer catch taps: the same spot that selected one before now gives
    // the ground behind it.
    ActorManager::Instance()->Shadows().SetFacilitiesBoxCollider(true);
    Tap(0);
    EXPECT_FALSE(selector.curFacilityItem());
    EXPECT_EQ(selector.ActiveSelection()->_weaponType, -1) << "the ground";
}
