#pragma once

#include "protocol/messages/ls/relation.h"

// What the player says when another role proposes a relation. It goes to the battle that it concerns, whether the
// player is in it or not.
class RelationAnswer {
public:
    static void Send(qv::ResponseRelation::Data answer);
};
