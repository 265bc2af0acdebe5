#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"
#include "engine/object/Ref.h"

#include <functional>
#include <memory>
#include <string_view>

namespace engine {

enum class Ease { Linear, QuadIn, QuadOut, QuadInOut };

// Moves a property of a thing from one value to another while scaled time passes:
//     Tween::Run(node, "alpha", 0.f, 1.f, 0.3f, [node](float alpha) { node->SetAlpha(alpha); }).SetEase(Ease::QuadOut);
// It ends with its thing. A new tween of the same property of the same thing takes the place of the old one, whose end
// is not called.
class Tween {
public:
    struct State;

    static Tween Run(const Tracked* thing, std::string_view property, float from, float to, float seconds,
                     std::function<void(float)> step);
    static Tween Run(const Tracked* thing, std::string_view property, Vector2 from, Vector2 to, float seconds,
                     std::function<void(Vector2)> step);
    static Tween Run(const Tracked* thing, std::string_view property, Vector3 from, Vector3 to, float seconds,
                     std::function<void(Vector3)> step);
    static Tween Run(const Tracked* thing, std::string_view property, Colour from, Colour to, float seconds,
                     std::function<void(Colour)> step);

    Tween() = default;
    explicit Tween(std::weak_ptr<State> state) : state(std::move(state)) {}
    // Quadratic out unless told otherwise.
    Tween& SetEase(Ease ease);
    // Goes to the end value and back again, in twice the time.
    Tween& ThereAndBack();
    Tween& Endless();
    Tween& OnEnd(std::function<void()> end);

    void Stop() const;
    bool IsRunning() const;

private:
    std::weak_ptr<State> state;
};

}
