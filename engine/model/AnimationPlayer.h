#pragma once

#include "engine/object/Object.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Moves, turns and resizes objects below its own, as its clips say. In a model file:
//
//     AnimationPlayer
//         clip shoot 0.4                                          name and seconds
//         move turret/barrel  0 0 0 0  0.05 0 0 -0.6  0.4 0 0 0   object, then time and X Y Z, again and again
//         turn turret  0 0 0 0  0.4 0 10 0                        PITCH YAW ROLL
//         size hull  0 1 1 1  0.4 1 0.9 1
//
// Everything is counted from how the model stands without any clip. Clips that run together add up.
class AnimationPlayer : public Component {
public:
    enum class Wrap : uint8_t { Loop, Once, Hold };
    struct Clip {
        std::string name;
        float length = 0;
        int layer = 0;
        Wrap wrap = Wrap::Loop;
    };

    // In the order in which the model names them.
    std::vector<Clip>& GetClips();
    Clip* Find(std::string_view name);

    // A clip that is not there changes nothing; this is logged once.
    void Play(std::string_view name) { CrossFade(name, 0); }
    // The others of its layer, or of all layers, fade out meanwhile.
    void CrossFade(std::string_view name, float seconds = 0.3f, bool all = false);
    void Stop();
    bool IsPlaying(std::string_view name) const;

    void Update() override;

    struct Model;
    std::shared_ptr<const Model> model;

private:
    struct State {
        float time = 0, weight = 0;
        // Of the weight, each second.
        float change = 0;
        bool runs = false;
    };
    struct Target {
        Ref<Object> object;
        Vector3 place, size;
        Quaternion turn;
        // Whether any clip moves, turns and resizes it. The rest is left to others.
        bool uses[3]{};
    };
    void Prepare();
    void Pose();

    std::vector<Clip> clips;
    std::vector<State> states;
    std::vector<Target> targets;
    bool posed = false;
};

}
