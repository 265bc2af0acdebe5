/*
 * Runs one frame in a fixed order: time, scene change, starts, posted calls, messages, updates,
 * drawing and freeing. Other code joins in through the signals or hands over a call with Post,
 * which waits in a queue under a mutex until the frame takes it.
 */
#include "engine/Loop.h"

#include "engine/Clock.h"
#include "engine/Scene.h"
#include "engine/SceneEnd.h"
#include "engine/model/World.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/Routines.h"
#include "engine/object/Timers.h"
#include "engine/object/Tweens.h"

#include <mutex>
#include <utility>
#include <vector>

namespace engine {

namespace {

std::mutex postedMutex;
std::vector<std::function<void()>> posted;

void RunPosted()
{
    std::unique_lock lock(postedMutex);
    if (posted.empty()) return;
    // Takes the whole queue and then unlocks, so a call may itself Post without a deadlock; what
    // it posts runs in the next frame.
    const auto calls = std::exchange(posted, {});
    lock.unlock();
    for (const auto& call : calls)
        RunStep(call);
}

}

Signal<>& Loop::Messages()
{
    static Signal<>& messages = *new Signal<>;
    return messages;
}

Signal<>& Loop::Drawing()
{
    static Signal<>& drawing = *new Signal<>;
    return drawing;
}

void Loop::Post(std::function<void()> call)
{
    std::lock_guard lock(postedMutex);
    posted.push_back(std::move(call));
}

Signal<>& Loop::Starting()
{
    static Signal<>& starting = *new Signal<>;
    return starting;
}

void Loop::RunStarts()
{
    // What starts may make nodes whose scripts are due too.
    do
        Starting().Raise();
    while (Lifecycle::RunStarts());
}

void Loop::Frame()
{
    // Comes first, so that every later step sees the same time.
    Clock::BeginFrame();
    Scene::Change();
    RunStarts();
    RunPosted();
    Messages().Raise();
    // Posted calls and messages may have made new objects; their starts run before the updates.
    RunStarts();
    Lifecycle::RunUpdates();
    Timers::Run();
    Routines::Run();
    Tweens::Run();
    // What has just been made is drawn whole, unless it lacks by now what the next scene will load.
    if (!IsSceneEnding()) RunStarts();
    Lifecycle::RunLateUpdates();
    World::Draw();
    Drawing().Raise();
    World::End();
    Lifecycle::Free();
}

}
