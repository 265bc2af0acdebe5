/*
 * Hands a component's requests on to its owner, the routines and the timers, naming the component
 * as the one they belong to.
 */
#include "engine/object/Component.h"

#include "engine/object/Object.h"
#include "engine/object/Routines.h"
#include "engine/object/Timers.h"

namespace engine {

Component::~Component() = default;

bool Component::IsActive() const
{
    // Object::Prepare sets the owner after construction, so a constructor can't ask this yet.
    return owner->IsActive();
}

Routine Component::StartRoutine(Routine routine)
{
    Routines::Start(*this, routine);
    return routine;
}

void Component::StopRoutines()
{
    Routines::StopAll(*this);
}

Timer Component::After(double seconds, std::function<void()> call)
{
    return Timers::Add(*this, seconds, Timers::Once, std::move(call));
}

Timer Component::Every(double first, double period, std::function<void()> call)
{
    return Timers::Add(*this, first, period, std::move(call));
}

}
