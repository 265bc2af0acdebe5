#pragma once

#include "engine/object/Ref.h"
#include "engine/object/Tween.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace ui {

class Container;
class Node;
struct Design;

// What happens to the nodes of a component in the course of time, as its design tells:
//     <transition name="Show">
//         <fade from="0" to="1" time="0.2"/>
//         <move node="GBox" from="0 60" to="0 0" at="0.1" time="0.3"/>
//         <label name="Half" at="0.2"/>
//         <set node="GText" text="READY" at="0.4"/>
//     </transition>
// Without a node it happens to the component itself. Moves count from where the layout puts the node.
class Transition : public engine::Tracked {
public:
    Transition(Container* owner, const Design* design);
    ~Transition();

    const std::string& GetName() const { return name; }
    // Seconds.
    float GetLength() const { return length; }
    bool IsPlaying() const { return tween.IsRunning(); }

    // From the start, after what is playing has stopped. Any number of times for -1. The end comes even when there is
    // nothing to play.
    void Play(std::function<void()> end = {}, int times = 1);
    // The nodes stay as they are; the end is not called unless told so.
    void Stop(bool callEnd = false);
    // Calls something when the label on the way is reached.
    void At(std::string_view label, std::function<void()> call);

private:
    friend class Container;
    struct Step;

    void Round();
    void Run(float time);
    void Finish();

    Container* owner;
    std::string name;
    float length = 0;
    std::vector<Step> steps;
    engine::Tween tween;
    std::function<void()> end;
    int timesLeft = 0;
    // Up to where the last round has come.
    float reached = -1;
};

}
