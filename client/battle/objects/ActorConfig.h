#pragma once

#include <memory>
#include <vector>

class Actor;
class IActorBehaviour;

// How each army type behaves.
class ActorConfig {
public:
    static std::vector<std::unique_ptr<IActorBehaviour>> AddBehavioursByArmyType(Actor& actor);
};
