/*
 * Adds up the frame times and gives its renderers one colour, mixed from the two whose times lie
 * around now. Before the first time and from the last one on it sets nothing.
 */
#include "client/names.h"
#include "engine/Clock.h"
#include "engine/model/Renderer.h"

#include <algorithm>

namespace {

// Leads renderers from colour to colour.
class ColorTweener : public Component {
public:
    std::vector<Ref<Renderer>> _renders;
    // Seconds from its first frame, in order, and the colour at each.
    std::vector<float> times;
    std::vector<Colour> _colors;

    void Update() override
    {
        const float now = _time += Clock::FrameTime();
        // With times 0, 1 and 3 and now at 2 this gives 2, and the share is 0.5. The time found is
        // later than now and the one before it is not, so the divisor is above 0.
        const auto next = size_t(std::ranges::upper_bound(times, now) - times.begin());
        if (next == 0 || next >= std::min(times.size(), _colors.size())) return;
        const float share = (now - times[next - 1]) / (times[next] - times[next - 1]);
        const Colour &from = _colors[next - 1], &to = _colors[next];
        SetColor({glm::mix(from.r, to.r, share), glm::mix(from.g, to.g, share), glm::mix(from.b, to.b, share),
                  glm::mix(from.a, to.a, share)});
    }

private:
    void SetColor(Colour colour) const
    {
        for (const auto& renderer : _renders)
            if (renderer && renderer->OwnMaterial()) renderer->OwnMaterial()->SetMainColour(colour);
    }

    float _time = 0;
};

COMPONENT(ColorTweener, _renders, times, _colors);

}
