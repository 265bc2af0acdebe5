/*
 * Builds events; a new one begins at its sender, so origin starts out the same.
 */
#include "toolkit/stage/Event.h"

#include "toolkit/stage/Node.h"

namespace ui {

Event::Event() = default;

Event::Event(Ref<Node> sender) : sender(sender), origin(sender) {}

}
