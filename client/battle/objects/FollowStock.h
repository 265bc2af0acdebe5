#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/common/map.h"

#include <functional>

// Both do nothing any more, and go with their last callers.
void FollowUntilLost(Component& window, std::function<MapObjId()> object);

void FollowStock(Component& window, std::function<MapObjId()> object, std::function<void()> ask);
