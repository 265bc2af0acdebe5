#pragma once

#include "client/battle/objects/Actor.h"

#include <optional>

// Turns an attacking unit to its target and lets its model shoot.
class BhAttack : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { CheckAttackState(); }
    void HandleOnChanged() override { CheckAttackState(); }
    void OnModelChanged() override { CheckAttackState(); }
    bool Update() override;

protected:
    virtual bool IsAttacking() const;
    virtual void CheckAttackState();
    // Also at what the player's side does not see.
    virtual bool ShootsBlindly() const { return false; }
    // True once it faces the place.
    virtual bool TurnTo(Vector3 place);

private:
    struct Aim {
        Ref<Actor> target; // none for a place, and for what is out of view
        Vector3 place;
    };
    std::optional<Aim> FindAim() const;

    int32_t _frameCount = 0;
};
