#pragma once

#include "client/battle/view/Bullet.h"
#include "client/battle/view/ShootingParams.h"
#include "engine/object/Routine.h"

class Actor;
class BasePresenter;

// How the kinds of models differ when they fire.
struct ShootingStyle {
    // A place so near to the one that is shot at is the same.
    float sameAim = 10;
    // The shot is heard when it leaves, not when the volley begins.
    bool soundAtMuzzle = false;
    // Each shot leaves one gun, by chance, not all.
    bool oneMuzzle = false;
    // Its own height does not count in the choice of the weapon.
    bool fromGround = false;
    // The barrel is never lowered below this.
    float lowestBarrel = -1;
    // It turns itself for each volley, also where no gun does.
    bool swings = false;
};

// Volley after volley at a target, for as long as the model attacks. Only for the eye: the server decides what is hit.
class Shooting {
public:
    Shooting(BasePresenter& presenter, ShootingStyle style) : _presenter(presenter), _style(style) {}

    // One that is shot at already changes nothing.
    void At(Vector3 place);
    void At(Actor& target);

private:
    void Begin(Routine next);
    Routine Bombard(Ref<ShootingParams> weapon, Vector3 place);
    Routine Pursue(Ref<ShootingParams> weapon, Ref<Actor> target);
    static double Hesitation();
    double Shoot(const Ref<ShootingParams>& weapon, Vector3 place);
    Ref<ShootingParams> ChooseWeapon(Vector3 place) const;
    Routine TurnGuns(Ref<ShootingParams> weapon, Vector3 place);
    Routine Volley(Ref<ShootingParams> weapon, Vector3 place);
    void Fire(const ShootingParams& weapon, Vector3 place);

    BasePresenter& _presenter;
    const ShootingStyle _style;
    Routine _attack;
    Ref<Actor> _currentTarget;
    Vector3 _curTargetLogicPos{0};
};
