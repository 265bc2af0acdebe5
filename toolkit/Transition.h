#pragma once

#include "engine/object/Ref.h"
#include "engine/object/Tween.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace ui {

class Component;
struct Design;

// What happens to the nodes of a component in the course of time, as its design tells.
class Transition : public engine::Tracked {
public:
    Transition(ui::Component* owner, const Design* design);
    ~Transition();

    const std::string& GetName() const { return name; }
    // Seconds.
    float GetLength() const { return length; }
    bool IsPlaying() const { return tween.IsRunning(); }

    // From the start, after what is playing has stopped. Any number of times for -1. The end comes even when there is nothing
    // to play.
    void Play(std::function<void()> end = {}, int times = 1);
    // The nodes stay as they are; the end is not called unless told so.
    void Stop(bool callEnd = false);
    // Calls something when the label on the way is reached.
    void At(std::string_view label, std::function<void()> call);

private:
    struct Step;

    void Run(float time);
    void Finish();

    ui::Component* owner;
    std::string name;
    float length = 0;
    std::vector<Step> steps;
    engine::Tween tween;
    std::function<void()> end;
    int timesLeft = 0;
    float reached = 0;
};

}
