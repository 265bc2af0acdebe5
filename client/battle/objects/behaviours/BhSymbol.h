#pragma once

#include "client/battle/objects/Actor.h"

class PanelActorHead;

// Shows whose an object is, and that it is selected. What there is to tell of it stands over it.
class BhSymbol : public IActorBehaviour {
public:
    using IActorBehaviour::IActorBehaviour;

    void Begin() override;
    void HandleOnChanged() override;
    void HandleOnDiplomacyChange() override;
    void HandleOnVisible(bool) override { CheckNamePanel(); }
    void HandleOnSelect(bool selected) override;
    void HandleOnDie() override { RemoveNamePanel(); }
    void OnLayerChange(int32_t, int32_t) override { CheckNamePanel(); }
    void OnModelChanged() override;

private:
    void UpdateTintColor();
    void DrawSelected();
    bool NeedsNamePanel() const;
    void CheckNamePanel();
    void RemoveNamePanel();

    int64_t _oldGangId = 0;
    Ref<PanelActorHead> _panelActorHead;
};
