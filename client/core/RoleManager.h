#pragma once

#include "client/core/Manager.h"

namespace GameUtils {

// Holds what is known of the role that plays. None before anything is.
inline Ref<Object> Role;

// As AddManager, for a component that belongs to the role: it goes with it, and whoever plays next begins with a new
// one. Nobody has to be told.
template <class T>
Ref<T> AddRoleManager(Ref<T>& instance)
{
    if (instance) return instance;
    if (!Role) {
        Role = Object::Make("Role");
        Scene::Keep(*Role);
    }
    AddManager(instance)->Owner().SetParent(Role);
    return instance;
}

// The role has stopped playing.
inline void EndRole()
{
    if (Role) Role->Destroy();
}

}
