#pragma once

#include "engine/object/Object.h"

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// The objects that are there now. Whatever is made without a parent belongs to the current scene and goes with it.
class Scene {
public:
    // Makes the scene's objects when it is loaded.
    static void Define(std::string name, std::function<void()> build);
    // Returns at once. With the next frame the old scene's objects get their last steps and the new one's are made.
    // A scene that is not defined by code is the model of that name from the loaded bundles.
    static void Load(std::string name);
    static const std::string& Name();

    // Moves an object to the top, where it outlives its scene.
    static void Keep(Object& object);

    // By path or first match, hidden ones included.
    static Ref<Object> Find(std::string_view path);
    template <class T>
    static Ref<T> Get(bool hidden = false);
    template <class T>
    static std::vector<Ref<T>> GetAll(bool hidden = false);

    // Everything goes, kept objects too, with all last steps. For the end of the client and of a test.
    static void Clear();

private:
    friend class Loop;
    friend class Object;
    static Object& Current();
    static Object& Kept();
    static Object& Top(Object*& top);
    static void Empty(Object*& top);
    // To the scene that was asked for, between two frames.
    static void Change();
};

template <class T>
Ref<T> Scene::Get(bool hidden)
{
    if (Ref<T> found = Current().GetBelow<T>(hidden)) return found;
    return Kept().GetBelow<T>(hidden);
}

template <class T>
std::vector<Ref<T>> Scene::GetAll(bool hidden)
{
    std::vector<Ref<T>> found;
    Current().Collect(found, hidden);
    Kept().Collect(found, hidden);
    return found;
}

}
