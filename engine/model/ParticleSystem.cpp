/*
 * Lets particles out of an object, moves them in world space and shows them as squares that face
 * the camera. Begin starts the clock and wakes the component; from then on LateUpdate ages and
 * moves what is out before Emit adds new ones. Show makes one copy of a shared square for each
 * particle. When nothing is left, the component rests, or it destroys its object if it is set to.
 */
#include "engine/model/ParticleSystem.h"

#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/model/CameraView.h"
#include "engine/model/Mesh.h"
#include "engine/object/Lifecycle.h"

#include <algorithm>
#include <cmath>
#include <random>

namespace engine {

COMPONENT(ParticleSystem, enabled, material, duration, loop, plays, removes, rate, burst, life, speed, spread, radius,
          rise, size, endSize, colour, endColour);

namespace {

constexpr size_t MostParticles = 1000;

float Random(float from, float to)
{
    static std::minstd_rand random;
    return std::uniform_real_distribution<float>(from, to)(random);
}

// One square for all systems, never deleted. It is centred and 1 wide, so a copy's axes give its
// full width and height and it turns about its middle.
Mesh& GetQuad()
{
    static Mesh& quad = *[] {
        auto* made = new Mesh;
        made->points = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
        made->places = {{0, 1}, {0, 0}, {1, 0}, {1, 1}};
        made->triangles = {0, 1, 2, 0, 2, 3};
        return made;
    }();
    return quad;
}

const std::shared_ptr<Material>& GetSoftMaterial()
{
    static const auto& soft = *new std::shared_ptr<Material>(
        std::make_shared<Material>(std::make_shared<Shader>("over\nsoft\ntint _Color #FFFFFF")));
    return soft;
}

// On this object or below.
bool IsAnyPlaying(const Object& object)
{
    // Systems below an inactive object don't count, so they can't hold up the removal.
    if (!object.IsActive()) return false;
    if (const auto system = object.Get<ParticleSystem>(); system && system->IsPlaying()) return true;
    for (size_t i = 0; i < object.ChildCount(); i++)
        if (IsAnyPlaying(*object.Child(i))) return true;
    return false;
}

}

ParticleSystem::ParticleSystem()
{
    material = GetSoftMaterial();
}

void ParticleSystem::OnEnable()
{
    Renderer::OnEnable();
    if (plays) Begin();
}

void ParticleSystem::Play()
{
    for (const Ref<ParticleSystem>& system : Owner().GetAllBelow<ParticleSystem>(true))
        system->Begin();
}

void ParticleSystem::Stop()
{
    for (const Ref<ParticleSystem>& system : Owner().GetAllBelow<ParticleSystem>(true))
        system->emits = false;
}

// Does nothing while particles still come out, so Play doesn't restart a running system. Those
// left from an earlier run stay. A time of 0 tells Emit that this is a start.
void ParticleSystem::Begin()
{
    if (emits) return;
    emits = true;
    time = 0;
    due = 0;
    Lifecycle::Wake(*this);
}

void ParticleSystem::LateUpdate()
{
    if (IsPlaying())
        Fly(Clock::FrameTime());
    else if (!removes)
        Lifecycle::Rest(*this);
    else if (time > 0)
        RemoveWhenOver();
}

void ParticleSystem::Fly(float seconds)
{
    // The test also does the ageing, once for each particle. Emit comes last because new particles
    // are already moved on by their age.
    std::erase_if(particles, [&](Particle& each) { return (each.age += seconds) >= each.life; });
    for (Particle& each : particles) {
        each.speed.y += rise * seconds;
        each.place += each.speed * seconds;
    }
    if (emits) Emit(seconds);
}

void ParticleSystem::RemoveWhenOver()
{
    if (!IsAnyPlaying(Owner())) Owner().Destroy();
}

// What flies fast leaves its particles along its way, however long a frame takes.
void ParticleSystem::Emit(float seconds)
{
    const Vector3 place = Owner().Position();
    // Not before: who has made it may not have put it in its place yet.
    if (time == 0) {
        last = place;
        for (int32_t i = 0; i < std::min(burst, int32_t(MostParticles)); i++)
            AddParticle(place, 0);
    }
    // Without a loop only the time that is left counts: with a duration of 1, a time of 0.9, a
    // frame of 0.2 and a rate of 10, one particle comes instead of two.
    const float come = rate * std::clamp(seconds, 0.f, loop ? seconds : std::max(duration - time, 0.f));
    // Of a day in the background only the end is seen.
    for (due = std::min(due + come, float(MostParticles)); due >= 1; due--) {
        const float ago = std::min((due - 1) / come, 1.f);
        AddParticle(glm::mix(place, last, ago), ago * seconds);
    }
    last = place;
    time += seconds;
    if (time >= duration && !loop) emits = false;
}

void ParticleSystem::AddParticle(Vector3 place, float age)
{
    // One factor for life, speed and size: a particle that lives longer also flies faster and is
    // larger.
    const float uneven = Random(0.8f, 1.2f);
    // A long frame may have seen it come and go.
    if (particles.size() >= MostParticles || age >= life * uneven) return;
    const Object& object = Owner();
    // The root spreads them evenly over the cone's round end; without it they would crowd in the
    // middle.
    const float scale = object.Scale().y, aside = glm::radians(spread) * std::sqrt(Random(0, 1)),
                around = Random(0, 6.2832f);
    const Vector3 way(std::sin(aside) * std::cos(around), std::sin(aside) * std::sin(around), std::cos(aside));
    const Vector3 start = Normalized({Random(-1, 1), Random(-1, 1), Random(-1, 1)}) * Random(0, radius);
    const Vector3 flight = object.Rotation() * way * speed * scale * uneven;
    // The place is moved on by the age, as if it had flown since it came out. The angle around the
    // cone serves as the picture's turn too.
    particles.push_back({place + start * scale + flight * age, flight, age, life * uneven, size * scale * uneven,
                         endSize * scale * uneven, around});
}

void ParticleSystem::Show(CameraView& view)
{
    if (particles.empty() || !material) return;
    const Quaternion camera = view.GetRotation();
    copies.clear();
    for (const Particle& each : particles) {
        const float t = each.age / each.life, whole = glm::mix(each.size, each.endSize, t);
        // It is round: its front lies before what its middle touches, and looks as large from the eye.
        const Vector3 toEye = view.GetEye() - each.place;
        // At a size of 2 and a distance of 4 this is 0.25: the square moves 1 nearer and shrinks
        // to 1.5, and 1.5 / 3 looks as large as 2 / 4. The lower bound avoids dividing by 0 at the
        // eye, and the limit of 0.5 keeps the square from going more than half the way.
        const float nearer = std::min(0.5f * whole / std::max(glm::length(toEye), 0.001f), 0.5f);
        const float wide = whole * (1 - nearer);
        const Vector3 place = each.place + toEye * nearer;
        const Vector3 right = camera * Vector3(std::cos(each.turn), std::sin(each.turn), 0) * wide;
        const Vector3 up = camera * Vector3(-std::sin(each.turn), std::cos(each.turn), 0) * wide;
        Copy& copy = copies.emplace_back();
        // The columns are the square's right, its up, nothing for its depth, as its points have
        // none, and its place.
        for (int i = 0; i < 3; i++)
            copy.rows[i] = {right[i], up[i], 0, place[i]};
        copy.colour = glm::mix(Vector4(colour.r, colour.g, colour.b, colour.a),
                               Vector4(endColour.r, endColour.g, endColour.b, endColour.a), t);
    }
    // Taking the first particle relies on the check for an empty list above.
    view.Add(GetQuad(), *material, copies, particles.front().place);
}

}
