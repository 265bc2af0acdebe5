/*
 * Moves a value from one end to the other over a time and hands it to a step function. The Run
 * overloads pack floats, vectors and colours into a Vector4, so that one State serves them all,
 * and Begin adds it to the list. The first step comes with the next Tweens::Run, so the caller can
 * chain SetEase, ThereAndBack, Endless and OnEnd before it. Tweens::Run calls Move for each tween
 * that isn't over and then drops those that are.
 */
#include "engine/object/Tween.h"

#include "engine/Clock.h"
#include "engine/object/Step.h"
#include "engine/object/Tweens.h"

#include <cmath>
#include <string>
#include <vector>

namespace engine {

struct Tween::State {
    Life thing;
    std::string property;
    Vector4 from, to;
    double begin;
    double seconds;
    std::function<void(const Vector4&)> step;
    std::function<void()> end;
    Ease ease = Ease::QuadOut;
    bool thereAndBack = false;
    bool endless = false;
    bool stopped = false;

    bool IsOver() const { return stopped || !thing.IsAlive(); }
    // How far it is, from 0 to 1, before easing.
    float Place(double passes) const;
};

namespace {

std::vector<std::shared_ptr<Tween::State>> tweens;

float Eased(Ease ease, float t)
{
    switch (ease) {
    case Ease::QuadIn:
        return t * t;
    case Ease::QuadOut:
        return t * (2 - t);
    case Ease::QuadInOut:
        // Both halves meet at 0.5: 0.25 gives 0.125 and 0.75 gives 0.875.
        return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
    default:
        return t;
    }
}

Tween Begin(const Tracked* thing, std::string_view property, Vector4 from, Vector4 to, float seconds,
            std::function<void(const Vector4&)> step)
{
    // One tween per property of a thing: the new one stops the old one where it stands, without
    // setting its last value.
    for (const auto& tween : tweens)
        if (tween->thing == thing->GetLife() && tween->property == property) tween->stopped = true;
    tweens.push_back(std::make_shared<Tween::State>(thing->GetLife(), std::string(property), from, to, Clock::Now(),
                                                    seconds, std::move(step)));
    return Tween(tweens.back());
}

void Move(Tween::State& tween)
{
    // Without a length it counts as two passes, enough to end even a there-and-back tween in its
    // first Move, unless it is endless.
    const double passes = tween.seconds > 0 ? (Clock::Now() - tween.begin) / tween.seconds : 2;
    // The small margin lets 0.9999999 of a pass count as the end instead of costing one more
    // frame.
    const bool ends = !tween.endless && passes >= (tween.thereAndBack ? 2 : 1) - 1e-6;
    const float t = Eased(tween.ease, ends ? float(!tween.thereAndBack) : tween.Place(passes));
    // Set before the last calls, inside which IsRunning is false already.
    if (ends) tween.stopped = true;
    RunStep([&] { tween.step(tween.from + (tween.to - tween.from) * t); });
    // The step may have destroyed the thing. If the step failed, the end is still called.
    if (ends && tween.end && tween.thing.IsAlive()) RunStep(tween.end);
}

}

float Tween::State::Place(double passes) const
{
    const double whole = std::floor(passes);
    const float part = float(passes - whole);
    // 1.25 passes are 0.25 into the second one: 0.75 on the way back, or 0.25 when each pass
    // starts over.
    return thereAndBack && int64_t(whole) % 2 == 1 ? 1 - part : part;
}

Tween Tween::Run(const Tracked* thing, std::string_view property, float from, float to, float seconds,
                 std::function<void(float)> step)
{
    return Begin(thing, property, Vector4(from), Vector4(to), seconds,
                 [step = std::move(step)](const Vector4& value) { step(value.x); });
}

Tween Tween::Run(const Tracked* thing, std::string_view property, Vector2 from, Vector2 to, float seconds,
                 std::function<void(Vector2)> step)
{
    return Begin(thing, property, Vector4(from, 0, 0), Vector4(to, 0, 0), seconds,
                 [step = std::move(step)](const Vector4& value) { step(Vector2(value)); });
}

Tween Tween::Run(const Tracked* thing, std::string_view property, Vector3 from, Vector3 to, float seconds,
                 std::function<void(Vector3)> step)
{
    return Begin(thing, property, Vector4(from, 0), Vector4(to, 0), seconds,
                 [step = std::move(step)](const Vector4& value) { step(Vector3(value)); });
}

Tween Tween::Run(const Tracked* thing, std::string_view property, Colour from, Colour to, float seconds,
                 std::function<void(Colour)> step)
{
    return Begin(thing, property, Vector4(from.r, from.g, from.b, from.a), Vector4(to.r, to.g, to.b, to.a), seconds,
                 [step = std::move(step)](const Vector4& value) {
                     step({value.x, value.y, value.z, value.w});
                 });
}

Tween& Tween::SetEase(Ease ease)
{
    if (auto tween = state.lock()) tween->ease = ease;
    return *this;
}

Tween& Tween::ThereAndBack()
{
    if (auto tween = state.lock()) tween->thereAndBack = true;
    return *this;
}

Tween& Tween::Endless()
{
    // Its end function is then not called, since Move sees no end.
    if (auto tween = state.lock()) tween->endless = true;
    return *this;
}

Tween& Tween::OnEnd(std::function<void()> end)
{
    if (auto tween = state.lock()) tween->end = std::move(end);
    return *this;
}

void Tween::Stop() const
{
    if (auto tween = state.lock()) tween->stopped = true;
}

bool Tween::IsRunning() const
{
    auto tween = state.lock();
    return tween && !tween->IsOver();
}

void Tweens::Run()
{
    // Those that the steps add are moved from the next Run on.
    const size_t count = tweens.size();
    for (size_t i = 0; i < count; i++) {
        // The steps may start others.
        std::shared_ptr<Tween::State> tween = tweens[i];
        if (!tween->IsOver()) Move(*tween);
    }
    std::erase_if(tweens, [](const auto& tween) { return tween->IsOver(); });
}

}
