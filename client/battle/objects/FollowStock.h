#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "protocol/messages/common/map.h"

#include <functional>

// For a window about an object: what it shows is followed until that is lost. Then a server refuses, and the player
// would read it, or says nothing. The next answer would count for this question, and whoever waits for it get none.
void FollowUntilLost(Component& window, std::function<MapObjId()> object);

// The same where it shows what the object can do with the player's money and goods: asks anew whenever some come, too.
void FollowStock(Component& window, std::function<MapObjId()> object, std::function<void()> ask);
