/*
 * Moves the parts of a wreck with simple physics of their own. Explode adds velocity and spin to
 * the parts within reach and sets them moving; Update then applies gravity, bounces them off their
 * ground height and lets them rest.
 */
#include "engine/space/Wreck.h"

#include "engine/Clock.h"

#include <algorithm>

namespace engine {

COMPONENT(WreckPart, mass, ground);

namespace {

constexpr float Gravity = 9.81f;
constexpr float Bounce = 0.3f;

}

void WreckPart::Update()
{
    if (!moves) return;
    const float seconds = Clock::FrameTime();
    velocity.y -= Gravity * seconds;
    Vector3 place = Owner().Position() + velocity * seconds;
    // A part that lies on the ground but is thrown upwards must not bounce, so only falling ones
    // count.
    if (place.y <= ground && velocity.y < 0) {
        place.y = ground;
        // Turns the fall round and keeps 0.3 of the speed: -10 becomes 3.
        velocity *= Vector3(Bounce, -Bounce, Bounce);
        spin *= Bounce;
        moves = glm::length(velocity) > 0.5f;
    }
    Owner().SetPosition(place);
    Owner().SetRotation(FromEuler(spin * seconds) * Owner().Rotation());
}

void Explode(Object& tree, Vector3 centre, float force, float radius, float lift)
{
    for (const Ref<WreckPart>& part : tree.GetAllBelow<WreckPart>()) {
        const Vector3 place = part->Owner().Position();
        const float distance = glm::length(place - centre);
        if (distance > radius || part->mass <= 0) continue;
        // Fades evenly to the edge: at distance 4 of radius 10 the share is 0.6. A radius of 0
        // would divide by zero.
        const float share = radius > 0 ? 1 - distance / radius : 1;
        // A force works for one step of a fiftieth second.
        const Vector3 push = Normalized(place - (centre - Vector3(0, lift, 0))) * (force * share / part->mass / 50);
        part->velocity += push;
        part->spin += Vector3(push.z, 0, -push.x) * 30.f;
        part->moves = true;
    }
}

}
