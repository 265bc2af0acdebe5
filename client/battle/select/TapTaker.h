#pragma once

#include "client/battle/select/PickInfo.h"
#include "engine/object/Signal.h"
#include "toolkit/stage/Node.h"

#include <functional>
#include <memory>
#include <vector>

// Gets the player's taps on the map, for as long as it lives: an order that waits for its target, the place of a mark.
// Meanwhile nothing else changes the selection. There is one at a time: the next one takes its place.
//
//     taker = TapTaker({.take = [this](const auto& picks) { return Take(picks); }, .replaced = [this] { Close(); }});
class TapTaker {
public:
    struct Terms {
        // Gets what lies under the finger, the ground included. False when it doesn't want the tap, which then selects.
        std::function<bool(const std::vector<PickInfo>&)> take;
        // Of several objects under the finger the tap means one of these.
        std::function<bool(const PickInfo&)> prefers{};
        // The player picks an object in a list instead: that is no place on the map.
        std::function<void()> missed{};
        // It gets no more taps: they are somebody else's, or select again.
        std::function<void()> replaced{};
    };

    TapTaker() = default; // for none
    explicit TapTaker(Terms terms);

    // Of whoever gets the next tap; none when it selects.
    static std::shared_ptr<const Terms> Current() { return current.lock(); }
    static void EndCurrent();
    // For a sign over the map, which may hang over what somebody waits for: meanwhile taps go through it.
    static void LetThrough(const Ref<ui::Node>& sign);

private:
    static void Replace(const std::shared_ptr<const Terms>& next);

    static std::weak_ptr<const Terms> current;
    static inline Signal<> changed;
    std::shared_ptr<const Terms> _terms;
};
