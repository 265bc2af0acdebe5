#pragma once

#include "client/battle/view/BasePresenter.h"

// Soldiers on foot and their guns. They turn by themselves: what they dig stays where it is.
class TroopsPresenter : public BasePresenter {
public:
    TroopsPresenter();

    // They come out; they man the wall; they build it.
    void LeavePostition() { ShowLook(Look::Normal); }
    void EnterPostition() { ShowLook(Look::Special1); }
    void PlaySetup() { ShowLook(Look::Middle); }
    // The guns stand ready for a bombardment.
    void EnterCannonade();

    void Reset() override;
    void PlayShooting(Vector3 logicTarget) override;
    void PlayShooting(Actor& target) override;
    void PlayDying() override;
    bool Turn(Quaternion rotation) override;

protected:
    void OnCreate() override;

private:
    enum class Look { Normal, Special1, Middle };
    void ShowLook(Look look);

    Ref<Object> _troopMode, _buildingMode, _wallMode;
    Look _curState2 = Look::Normal;
};
