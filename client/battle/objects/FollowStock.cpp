/*
 * Two empty functions that ignore their arguments and call nothing.
 */
#include "client/battle/objects/FollowStock.h"

void FollowUntilLost(Component&, std::function<MapObjId()>) {}
void FollowStock(Component&, std::function<MapObjId()>, std::function<void()>) {}
