/*
 * Turns a part of a model a little further each frame by the time that has passed, so its speed
 * doesn't depend on the frame rate.
 */
#include "client/battle/map/TurningDeco.h"

#include "config/tables/Lists.h"
#include "engine/Clock.h"

COMPONENT(TurningDeco, part, turn);

void TurningDeco::InitActiveDeco(const Map<std::string, std::string>& paramMap, Vector3 scale)
{
    Owner().SetLocalScale(scale);
    // Multiplies what is there: "0.5" halves the turn, while a missing or unreadable speed leaves
    // it.
    if (const std::string* speed = paramMap.Get("speed")) turn *= config::ReadFloat(*speed).value_or(1);
}

void TurningDeco::Update()
{
    const auto seconds = static_cast<float>(Clock::FrameTime());
    // Multiplying from the right turns it about its own axes: 90 degrees a second give 1.8 in 0.02
    // seconds.
    if (part) part->SetLocalRotation(part->LocalRotation() * FromEuler(turn * seconds));
}
