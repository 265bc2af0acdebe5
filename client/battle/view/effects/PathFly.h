#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <functional>
#include <vector>

// Moves its object along a smooth way through given poses.
class PathFly : public Component {
public:
    struct MyTransform {
        Vector3 position{0};
        Quaternion rotation = NoRotation;
        float _time = 0; // seconds since the pose before
        // On the way to the next pose it gains speed up to the first share of the time, and loses it from the second
        // on.
        Vector2 EaseIO{0, 1};
    };

    // Fails with fewer than two poses.
    void StartFly(const std::vector<MyTransform>& poses, std::function<void()> onEnd = {}, bool rotates = true);
    Vector3 GetHermiteAtTime(float time) const { return At(time).position; }
    // The same way as a row of poses, a tenth of a second apart.
    static std::vector<MyTransform> LearpMyTransforms(const std::vector<MyTransform>& poses);

    // The share of the way after a share of the time.
    static float Ease(float time, Vector2 ease);

    void Update() override;

private:
    // With the first and the last pose twice: each stretch has a neighbour on both sides. Their times count from the
    // start.
    using Nodes = std::vector<MyTransform>;
    static Nodes SetInput(const std::vector<MyTransform>& poses);
    static MyTransform At(const Nodes& nodes, float time);
    MyTransform At(float time) const { return At(mNodes, time); }

    Nodes mNodes;
    std::function<void()> mOnEndCallback;
    bool mRotations = true, _flies = false;
    float mCurrentTime = 0;
};
