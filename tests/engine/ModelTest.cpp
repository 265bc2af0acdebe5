/*
 * Checks models without drawing them: which way the triangles of built shapes face, and what clips
 * and particle systems do over time. Objects come from prefab text, and Frames moves the clock in
 * steps of 0.02 seconds. The expected states follow from the durations in that text, so changing
 * one means working out the other again.
 */
#include "tests/engine/EngineTest.h"

#include "engine/assets/Prefab.h"
#include "engine/model/AnimationPlayer.h"
#include "engine/model/Mesh.h"
#include "engine/model/ParticleSystem.h"
#include "engine/model/Shapes.h"

#include <iterator>

class ModelTest : public EngineTest {};

// A side that goes round the wrong way is a hole in the model.
TEST_F(ModelTest, ShapesLookOutwards)
{
    for (const char* text :
         {"box 1 2 3", "box 2 1 2 top 0.5 1 lean 0.5 0", "box 2 1 2 top 0 2", "cylinder 1 2", "cylinder 1 2 top 0",
          "prism 5 2 1 top 1", "ball 2", "ball 1 2 3", "box 1 2 3 turn 30 40 50", "prism 3 1 1 round"}) {
        const auto mesh = MakeShapes(text);
        // Without triangles the loop below would check nothing and pass.
        ASSERT_FALSE(mesh->triangles.empty());
        const Vector3 middle = mesh->GetBall().centre;
        for (size_t i = 0; i < mesh->triangles.size(); i += 3) {
            const Vector3 a = mesh->points[mesh->triangles[i]], b = mesh->points[mesh->triangles[i + 1]],
                          c = mesh->points[mesh->triangles[i + 2]];
            // The cross product follows the order of the corners. In these convex shapes it must
            // point away from the middle. The small allowance lets through triangles that collapse
            // to nothing, as a side can where the top is 0.
            const Vector3 side = glm::cross(b - a, c - a);
            EXPECT_GE(glm::dot(side, a - middle), -1e-4f) << text;
            EXPECT_GT(glm::dot(side, mesh->normals[mesh->triangles[i]]), -1e-4f) << text;
        }
    }
}

TEST_F(ModelTest, MirroredShapesLookOutwardsToo)
{
    const auto both = MakeShapes("box 1 1 1 at 3 0 0 turn 10 20 30 mirror");
    for (size_t i = 0; i < both->triangles.size(); i += 3) {
        const Vector3 a = both->points[both->triangles[i]], b = both->points[both->triangles[i + 1]],
                      c = both->points[both->triangles[i + 2]];
        // Mirroring reverses the order of the corners, so they must be swapped for the product to
        // agree with the normal again. There is no allowance here, so a collapsed triangle fails
        // too.
        EXPECT_GT(glm::dot(glm::cross(b - a, c - a), both->normals[both->triangles[i]]), 0);
    }
}

TEST_F(ModelTest, ClipsMovePartsAndLeaveThemAsTheyWere)
{
    // Keys come in fours, a time and then three values: the barrel turns to 90 at 0.5 and is back
    // at 1. Moves are added to the resting place, so y stays 1 while z goes to -2.
    const auto gun = Prefab("object gun\n"
                            "    object barrel position=\"0 1 0\"\n"
                            "    AnimationPlayer\n"
                            "        clip sway 1\n"
                            "        turn barrel 0 0 0 0 0.5 0 90 0 1 0 0 0\n"
                            "        clip shoot 1\n"
                            "        move barrel 0 0 0 0 0.5 0 0 -2 1 0 0 0\n")
                         .Make();
    const auto player = gun->Get<AnimationPlayer>();
    const Ref<Object> barrel = gun->Find("barrel");
    // On a layer of its own, shoot does not end sway when it is played.
    player->Find("shoot")->layer = 1;
    player->Find("shoot")->wrap = AnimationPlayer::Wrap::Once;
    player->Play("sway");
    player->Play("shoot");
    Frames(0.5);
    // One step changes z by 0.08 and the angle by 3.6, so the tolerances forgive a single frame's
    // difference around the peak.
    EXPECT_NEAR(barrel->LocalPosition().z, -2, 0.1);
    EXPECT_EQ(barrel->LocalPosition().y, 1);
    EXPECT_NEAR(barrel->LocalEuler().y, 90, 5);
    Frames(0.6);
    EXPECT_FALSE(player->IsPlaying("shoot"));
    EXPECT_TRUE(player->IsPlaying("sway")) << "another layer";
    EXPECT_EQ(barrel->LocalPosition().z, 0);

    // With true the fade reaches the other layers as well, so sway has ended once the 0.2 seconds
    // are over.
    player->CrossFade("shoot", 0.2f, true);
    Frames(0.3);
    EXPECT_FALSE(player->IsPlaying("sway"));
    player->Play("dance");
    EXPECT_TRUE(player->IsPlaying("shoot")) << "a missing clip changes nothing";
}

TEST_F(ModelTest, WhatHasRunOutBeginsAnew)
{
    const auto gun = Prefab("object gun\n"
                            "    object barrel\n"
                            "    object smoke\n"
                            "        ParticleSystem loop=false duration=0.1 burst=3 life=0.2\n"
                            "    AnimationPlayer\n"
                            "        clip shoot 1\n"
                            "        move barrel 0 0 0 0 0.5 0 0 -2 1 0 0 0\n")
                         .Make();
    const auto player = gun->Get<AnimationPlayer>();
    const auto smoke = gun->GetBelow<ParticleSystem>();
    player->Find("shoot")->wrap = AnimationPlayer::Wrap::Once;
    // The rounds are a first play, a play after everything has run out, and a play asked for while
    // the object is hidden, which must take effect once it is shown.
    for (const bool hidden : {false, false, true}) {
        gun->SetActive(!hidden);
        player->Play("shoot");
        smoke->Play();
        gun->SetActive(true);
        Frames(0.5);
        EXPECT_NEAR(gun->Find("barrel")->LocalPosition().z, -2, 0.1);
        Frames(2);
        EXPECT_EQ(gun->Find("barrel")->LocalPosition().z, 0);
        EXPECT_FALSE(smoke->IsPlaying());
    }
}

TEST_F(ModelTest, EffectsRemoveThemselvesWhenAllOfThemHasRunOut)
{
    const auto effect = Prefab("object flash\n"
                               "    ParticleSystem loop=false duration=0.1 burst=3 life=0.2 removes=true\n"
                               "    object smoke\n"
                               "        ParticleSystem loop=false duration=0.1 burst=3 life=1\n")
                            .Make();
    // The flash itself is over after about 0.3 seconds, its smoke after about 1. So at 0.8 the
    // object must still be there, and at 1.6 it is gone.
    Frames(0.8);
    EXPECT_TRUE(effect) << "there is still smoke";
    Frames(0.8);
    EXPECT_FALSE(effect);
}

TEST_F(ModelTest, ParticleSystemsStopAsAGroup)
{
    const auto trail = Prefab("object trail\n"
                              "    ParticleSystem life=0.3\n"
                              "    object dust\n"
                              "        ParticleSystem life=0.3\n")
                           .Make();
    const auto dust = trail->Find("dust")->Get<ParticleSystem>();
    Frames(1);
    // Stopping the parent also stops the dust below it from giving off more. Particles already out
    // live up to 0.3 seconds, so after 0.5 none are left.
    trail->Get<ParticleSystem>()->Stop();
    EXPECT_TRUE(dust->IsPlaying()) << "what is out runs out";
    Frames(0.5);
    EXPECT_FALSE(dust->IsPlaying());
}

TEST_F(ModelTest, SmokeGoesOnAfterDaysInTheBackground)
{
    const auto smoke = Prefab("object smoke\n    ParticleSystem rate=100\n").Make();
    // About three and a half days in one frame. At a rate of 100 that would be 30 million
    // particles if they were made up for one by one.
    Frame(3e5);
    Frame();
    EXPECT_TRUE(smoke->Get<ParticleSystem>()->IsPlaying());
}

TEST_F(ModelTest, WrongShapesAreToldAndLeaveTheRest)
{
    const auto object = Prefab("object odd\n    MeshRenderer\n        box 1 2\n    object child\n").Make();
    EXPECT_TRUE(object->Find("child"));
    // A box needs three sizes. Taking the expected failure here also empties the list, which
    // TearDown would otherwise reject.
    EXPECT_THAT(TakeFailures(), ElementsAre(testing::HasSubstr("box 1 2")));
}
