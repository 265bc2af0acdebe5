/*
 * Moves an object through timed poses, with splines for both place and rotation. StartFly has
 * SetInput turn the poses into nodes with running times, and Update asks At for the pose of the
 * current time until the last node is reached. LearpMyTransforms takes samples of the same way
 * without flying it.
 */
#include "client/battle/view/effects/PathFly.h"

#include "engine/Clock.h"

#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtc/constants.hpp>
#include <glm/gtx/quaternion.hpp>
#include <glm/gtx/spline.hpp>

#include <algorithm>
#include <cmath>
#include <stdexcept>

COMPONENT(PathFly);

PathFly::Nodes PathFly::SetInput(const std::vector<MyTransform>& poses)
{
    if (poses.size() < 2) throw std::runtime_error("Invalid number of points");
    Nodes nodes = poses;
    for (size_t i = 1; i < nodes.size(); i++) {
        // Durations become times since the start: 0, 2 and 3 turn into 0, 2 and 5. The first
        // pose's own time stays, and At holds the object there until it has passed.
        nodes[i]._time += nodes[i - 1]._time;
        // The same way round from pose to pose.
        if (glm::dot(nodes[i].rotation, nodes[i - 1].rotation) < 0) nodes[i].rotation = -nodes[i].rotation;
    }
    nodes.insert(nodes.begin(), MyTransform(nodes.front()));
    nodes.push_back(MyTransform(nodes.back()));
    return nodes;
}

// Along a quarter of a sine at both ends, evenly between them.
float PathFly::Ease(float time, Vector2 ease)
{
    constexpr float Quarter = glm::half_pi<float>();
    const auto [begin, end] = std::pair(ease.x, ease.y);
    // Lengths at a full speed of 1: a sine stretch covers its duration divided by half pi.
    // Dividing by the whole brings the result to 0..1. For ease {0.25, 0.75} steady is 0.659 and
    // whole 0.818, so a quarter of the time covers 0.194 of the way.
    const float steady = begin / Quarter + end - begin;
    const float whole = steady + (1 - end) / Quarter;
    if (time < begin) return begin / Quarter * (std::sin((time / begin - 1) * Quarter) + 1) / whole;
    if (time < end) return (begin / Quarter + time - begin) / whole;
    // Without a slow end the last formula would divide by zero.
    if (end == 1) return 1;
    return (steady + (1 - end) / Quarter * std::sin((time - end) / (1 - end) * Quarter)) / whole;
}

PathFly::MyTransform PathFly::At(const Nodes& nodes, float time)
{
    // The first pose that is still ahead. Never the second one of a pair at the ends.
    const auto next = std::upper_bound(nodes.begin() + 2, nodes.end() - 1, time,
                                       [](float time, const MyTransform& node) { return time < node._time; });
    if (next == nodes.end() - 1) return nodes.back();
    const MyTransform &before = next[-2], &from = next[-1], &to = next[0], &after = next[1];
    const float share = Ease(std::clamp((time - from._time) / (to._time - from._time), 0.0f, 1.0f), from.EaseIO);
    return {glm::catmullRom(before.position, from.position, to.position, after.position, share),
            glm::squad(from.rotation, to.rotation, glm::intermediate(before.rotation, from.rotation, to.rotation),
                       glm::intermediate(from.rotation, to.rotation, after.rotation), share),
            time};
}

void PathFly::StartFly(const std::vector<MyTransform>& poses, std::function<void()> onEnd, bool rotates)
{
    // If SetInput throws, the earlier flight stays stopped.
    _flies = false;
    mNodes = SetInput(poses);
    mOnEndCallback = std::move(onEnd);
    mRotations = rotates;
    mCurrentTime = 0;
    _flies = true;
}

void PathFly::Update()
{
    if (!_flies) return;
    mCurrentTime += Clock::FrameTime();
    const MyTransform pose = At(mCurrentTime);
    Owner().SetPosition(pose.position);
    if (mRotations) Owner().SetRotation(pose.rotation);
    // At has returned the last node itself by now, so the object stands exactly on the final pose.
    if (mCurrentTime < mNodes.back()._time) return;
    _flies = false;
    if (mOnEndCallback) mOnEndCallback();
}

std::vector<PathFly::MyTransform> PathFly::LearpMyTransforms(const std::vector<MyTransform>& poses)
{
    constexpr float Step = 0.1f;
    const Nodes nodes = SetInput(poses);
    std::vector<MyTransform> samples;
    for (float time = nodes.front()._time; time < nodes.back()._time; time += Step)
        samples.push_back(At(nodes, time));
    // The loop stops short of the end, so the last pose is added by itself: a way of 0.25 seconds
    // gives samples at 0, 0.1, 0.2 and 0.25.
    samples.push_back(nodes.back());
    return samples;
}
