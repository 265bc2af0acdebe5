/*
 * Keeps the living objects under two top objects, one for the current scene and one for what
 * outlives it, both made when they are first needed. Load merely notes a name. Change later takes
 * that name, destroys the current top with everything below it, and builds the new scene from its
 * definition or, without one, from the prefab of that name.
 */
#include "engine/Scene.h"

#include "engine/Log.h"
#include "engine/SceneEnd.h"
#include "engine/assets/Bundles.h"
#include "engine/assets/Prefab.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/Step.h"

#include <map>
#include <optional>

namespace engine {

namespace {

std::map<std::string, std::function<void()>, std::less<>> definitions;
std::optional<std::string> asked;
std::string current;
Object* currentTop = nullptr;
Object* keptTop = nullptr;

}

Object& Scene::Top(Object*& top)
{
    if (!top) {
        top = new Object({});
        top->active = true;
    }
    return *top;
}

Object& Scene::Current()
{
    return Top(currentTop);
}

Object& Scene::Kept()
{
    return Top(keptTop);
}

void Scene::Define(std::string name, std::function<void()> build)
{
    definitions[std::move(name)] = std::move(build);
}

void Scene::Load(std::string name)
{
    asked = std::move(name);
}

bool IsSceneEnding()
{
    return asked.has_value();
}

const std::string& Scene::Name()
{
    return current;
}

void Scene::Change()
{
    if (!asked) return;
    // The name is taken out before anything is destroyed or built, so a Load that is called
    // meanwhile stays asked for until the next Change.
    current = *std::exchange(asked, std::nullopt);
    Empty(currentTop);
    RunStep([] {
        const auto definition = definitions.find(current);
        if (definition != definitions.end())
            definition->second();
        else if (const auto prefab = Bundles::FindAsset<Prefab>(current))
            prefab->Make();
        else
            Log::Error("there is no scene {}", current);
    });
}

void Scene::Keep(Object& object)
{
    object.SetParent(&Kept());
}

Ref<Object> Scene::Find(std::string_view path)
{
    const bool isPath = path.find('/') != path.npos;
    for (const Object* top : {&Current(), &Kept()})
        if (Ref<Object> found = isPath ? top->Find(path) : top->FindFirst(path)) return found;
    return {};
}

void Scene::Empty(Object*& top)
{
    // The pointer is cleared first: what last steps make without a parent then goes under a fresh
    // top, not under the dying one.
    if (Object* old = std::exchange(top, nullptr)) old->DestroyNow();
}

void Scene::Clear()
{
    asked.reset();
    current.clear();
    // Last steps may make new objects.
    while (currentTop || keptTop) {
        Empty(currentTop);
        Empty(keptTop);
    }
    Lifecycle::Free();
}

}
