/*
 * Decides when the virtual functions of components are called, each inside RunStep. An enabled
 * component first waits in starts; once RunStarts has reached it, it joins the lists for Update
 * and LateUpdate, as far as its class has its own. A destroyed object waits in destroyed for its
 * last steps, then in finished until Free deletes it.
 */
#include "engine/object/Lifecycle.h"

#include "engine/object/Object.h"
#include "engine/object/Routines.h"
#include "engine/object/Step.h"

namespace engine {

namespace {

std::vector<Ref<Component>> starts;
size_t startsDone = 0;
std::vector<Object*> destroyed;
std::vector<Object*> finished;

}

Lifecycle::Calls Lifecycle::updates{&Component::updatePlace, &Component::Update, {}, false};
Lifecycle::Calls Lifecycle::lateUpdates{&Component::lateUpdatePlace, &Component::LateUpdate, {}, false};

void Lifecycle::Calls::Add(Component& component)
{
    if (component.*place > 0) return;
    components.push_back(&component);
    // Zero means not listed, so the third component gets place 3 and stands at index 2.
    component.*place = uint32_t(components.size());
}

void Lifecycle::Calls::Remove(Component& component)
{
    if (component.*place == 0) return;
    // Only emptied, not erased: the other places stay right, and Run may be in the middle of this
    // list.
    components[component.*place - 1] = nullptr;
    component.*place = 0;
    holes = true;
}

void Lifecycle::Calls::Run()
{
    // What is enabled meanwhile joins in the next frame.
    const size_t count = components.size();
    for (size_t i = 0; i < count; i++) {
        Component* component = components[i];
        if (component && component->IsAlive()) RunStep([&] { (component->*call)(); });
    }
    if (holes) CloseHoles();
}

void Lifecycle::Calls::CloseHoles()
{
    // Closing up moves what follows: in A, empty, C the place of C goes from 3 to 2.
    std::erase(components, nullptr);
    for (size_t i = 0; i < components.size(); i++)
        components[i]->*place = uint32_t(i + 1);
    holes = false;
}

void Lifecycle::Create(Component& component)
{
    if (component.created) return;
    component.created = true;
    RunStep([&] { component.OnCreate(); });
}

void Lifecycle::Enable(Component& component)
{
    // One that isn't created yet is passed over; Object::Wake and Object::Add enable it after
    // Create.
    if (component.enabled || !component.created || !component.IsAlive()) return;
    component.enabled = true;
    // Update must not come before Start. Hiding and showing a component before its start queues it
    // twice, and RunStarts skips the second entry.
    if (component.started)
        JoinCalls(component);
    else
        starts.push_back(&component);
    RunStep([&] { component.OnEnable(); });
}

void Lifecycle::Disable(Component& component)
{
    if (!component.enabled) return;
    // Cleared before OnDisable, so that a nested call returns at once. Routines are stopped last,
    // which also ends those that OnDisable began.
    component.enabled = false;
    Rest(component);
    RunStep([&] { component.OnDisable(); });
    component.StopRoutines();
}

void Lifecycle::Rest(Component& component)
{
    updates.Remove(component);
    lateUpdates.Remove(component);
}

void Lifecycle::Wake(Component& component)
{
    // One that is hidden, or has yet to start, joins by itself.
    if (component.enabled && component.started) JoinCalls(component);
}

void Lifecycle::JoinCalls(Component& component)
{
    if (component.type->updates) updates.Add(component);
    if (component.type->lateUpdates) lateUpdates.Add(component);
}

bool Lifecycle::RunStarts()
{
    const bool due = !starts.empty();
    // A start may make others due.
    while (startsDone < starts.size()) {
        Component* component = starts[startsDone++].Get();
        // One that was disabled while it waited is queued again by its next Enable.
        if (!component || component->started || !component->enabled) continue;
        // Set before Start runs: if Start hides the object and shows it again, Enable joins the
        // lists instead of queueing another start.
        component->started = true;
        JoinCalls(*component);
        RunStep([&] { component->Start(); });
    }
    starts.clear();
    startsDone = 0;
    return due;
}

void Lifecycle::RunUpdates()
{
    updates.Run();
}

void Lifecycle::RunLateUpdates()
{
    lateUpdates.Run();
}

void Lifecycle::AddDestroyed(Object& object)
{
    destroyed.push_back(&object);
    Step::waiting = true;
}

void Lifecycle::RunLastSteps()
{
    // Last steps may destroy more.
    for (size_t i = 0; i < destroyed.size(); i++)
        RunLastSteps(*destroyed[i]);
    destroyed.clear();
}

void Lifecycle::RunLastSteps(Object& object)
{
    // The whole tree is disabled before the first OnDestroy, and is detached only afterwards, so
    // last steps can still reach the parent.
    DisableTree(object);
    DestroyTree(object);
    object.Detach();
    finished.push_back(&object);
}

void Lifecycle::DisableTree(Object& object)
{
    object.active = false;
    for (size_t i = 0; i < object.components.size(); i++)
        Disable(*object.components[i]);
    for (size_t i = 0; i < object.children.size(); i++)
        DisableTree(*object.children[i]);
}

void Lifecycle::DestroyTree(Object& object)
{
    for (size_t i = 0; i < object.components.size(); i++) {
        Component& component = *object.components[i];
        if (!component.created) continue;
        // An object destroyed on its own may be met again in its parent's tree; this flag keeps
        // OnDestroy to one call.
        component.created = false;
        RunStep([&] { component.OnDestroy(); });
        component.StopRoutines();
        Routines::EndMethods(component);
    }
    for (size_t i = 0; i < object.children.size(); i++)
        DestroyTree(*object.children[i]);
}

void Lifecycle::Free()
{
    // Inside a step, a method of a finished object may still be running.
    if (Step::depth > 0) return;
    if (Step::waiting) Step::RunLastSteps();
    while (!finished.empty()) {
        Object* object = finished.back();
        finished.pop_back();
        delete object;
    }
}

}
