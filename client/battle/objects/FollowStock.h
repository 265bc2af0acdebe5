#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/common/map.h"

#include <functional>

// For a window that shows what an object can do with the player's money and goods: asks anew whenever some come, until
// the object is lost. Then the player would read a refusal each time.
void FollowStock(Component& window, std::function<MapObjId()> object, std::function<void()> ask);
