#pragma once

#include "client/battle/objects/Actor.h"

// Shows whose an object is, and that it is selected.
class BhSymbol : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override { UpdateTintColor(); }
    void HandleOnChanged() override;
    void HandleOnDiplomacyChange() override { UpdateTintColor(); }
    void HandleOnSelect(bool selected) override;
    void OnModelChanged() override;

private:
    void UpdateTintColor();

    int64_t _oldGangId = 0;
};
