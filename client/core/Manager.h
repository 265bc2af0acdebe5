#pragma once

#include "client/names.h"
#include "engine/Scene.h"

#include <string_view>

namespace GameUtils {

// "SocketWorker" for the class of that name.
template <class T>
constexpr std::string_view ClassName()
{
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr size_t begin = text.find("T = ") + 4;
    return text.substr(begin, text.find_first_of(";]", begin) - begin);
}

// The one component of its class: the one that the scenes hold, else a new one that outlives them.
//     Ref<ChatManager> ChatManager::Instance()
//     {
//         static Ref<ChatManager> instance;
//         return GameUtils::AddManager(instance);
//     }
template <class T>
Ref<T> AddManager(Ref<T>& instance)
{
    if (instance) return instance;
    instance = Scene::Get<T>();
    if (instance) return instance;
    Ref<Object> object = Object::Make(std::string(ClassName<T>()));
    Scene::Keep(*object);
    return instance = object->Add<T>();
}

// None when there is no such child, or no such component on it.
template <class T>
Ref<T> GetChildComponent(Ref<Object> object, std::string_view path)
{
    Ref<Object> child = object ? object->Find(path) : Ref<Object>();
    return child ? child->Get<T>() : Ref<T>();
}

}
