/*
 * Moves its object up and down by a sine about the local place taken in Start.
 */
#include "client/battle/view/YAnimator.h"

#include "engine/Clock.h"

#include <cmath>

COMPONENT(YAnimator, yOffset, speed);

void YAnimator::Update()
{
    passedTime += Clock::FrameTime() * speed;
    Owner().SetLocalPosition(normalPosition + Vector3(0, yOffset * std::sin(passedTime), 0));
}
