/*
 * Pinches and drags a camera around a stand with two models and checks that distance and height
 * stop at their limits and that a reset brings back the first position.
 */
#include "client/technology/units/CameraController.h"
#include "tests/fixtures/ClientTest.h"

// The camera stays above the ground and looks at the model from wherever the finger takes it.
TEST_F(ClientTest, APreviewTurnsAroundItsModel)
{
    const auto eye = Object::Make("eye");
    eye->SetPosition({0, 5, -10});
    const auto preview = eye->Add<CameraController>();
    preview->target = Object::Make("stand");
    preview->AddTarget(Object::Make("tank"));
    preview->AddTarget(Object::Make("truck"));
    EXPECT_TRUE(preview->IsLoadTroop("truck"));
    EXPECT_EQ(preview->target->ChildCount(), 1u);

    ui::Event pinch;
    for (const auto& [scale, distance] : {std::pair(3.f, 9.f), std::pair(0.01f, 15.f)}) {
        pinch.scale = scale;
        preview->OnPinch(pinch);
        // The same pinch once more: at the limit the distance must not move on, so scale 3 stays
        // at 9 and scale 0.01 at 15.
        preview->OnPinch(pinch);
        EXPECT_FLOAT_EQ(preview->distanceToTarget, distance);
    }
    for (int i = 1; i <= 20; i++) {
        preview->UpdatePosition({0.02f * static_cast<float>(i), -0.05f * static_cast<float>(i)});
        EXPECT_GE(eye->LocalPosition().y, preview->minPosY - 0.001f);
        EXPECT_LE(eye->LocalPosition().y, preview->maxPosY + 0.001f);
    }
    preview->ResetCameraTransform();
    EXPECT_EQ(eye->Position(), Vector3(0, 5, -10));
}
