#pragma once

#include "client/names.h"
#include "engine/object/Object.h"

#include <memory>
#include <string>

namespace engine {
class Prefab;
}

// Effects take themselves away. One that is missing is not shown.
void PlaceEffect(const std::shared_ptr<Prefab>& effect, Vector3 place);
void PlaceEffect(const std::string& bundle, const std::string& name, Vector3 place);
// It moves with the object.
Ref<Object> AddEffect(const std::string& bundle, const std::string& name, Object& parent);
