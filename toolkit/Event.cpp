/*
 * Builds events whose origin starts out as their sender.
 */
#include "toolkit/Event.h"

#include "toolkit/Node.h"

namespace ui {

Event::Event() = default;

Event::Event(Ref<Node> sender) : sender(sender), origin(sender) {}

}
