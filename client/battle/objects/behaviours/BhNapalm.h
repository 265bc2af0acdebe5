#pragma once

#include "client/battle/objects/Actor.h"

class PresenterShootingParams;
class ShootingParams;

// Lets a bomber drop fire instead of its bombs for as long as it carries some.
class BhNapalm : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { CheckBuffEffect(); }
    void HandleOnChanged() override { CheckBuffEffect(); }
    void OnModelChanged() override;

private:
    void CheckBuffEffect();
    void ChangeShootingEffect(const Ref<ShootingParams>& weapon);
    void Restore();

    Ref<ShootingParams> _changed;
    Ref<PresenterShootingParams> _originalShootingParams;
    Ref<Object> _effect;
};
