#pragma once

#include "client/battle/select/Selector.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/policy.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct Policy;
}

// Releases a policy: lets the player choose where it acts, asks the server whether it can, and shows its effect.
class PanelSelectToReleasePolicy : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> NameText, PointsText, RangeText, ExpiresTimeText, CDTimeText, DescText, PromptText;
    void OnCommitClick(ui::Event& event);
    void OnCancelClick(ui::Event&) { Cancel(); }

    // False when it needs no target: the server has been asked then.
    bool Begin(const Policy& policy);
    void Cancel();
    // The player has chosen a target, or given up.
    Event<> OnEnd;
    Event<int32_t> OnReleased;

protected:
    void OnDestroy() override { Forget(); }
    void UpdateView() override;

private:
    void OnSelecting(const std::vector<PickInfo>& picks, SelectedBy by, Selector::EventBroadcast& event);
    void PickCentre(const std::vector<PickInfo>& picks);
    // False for a place beyond the map.
    bool PlaceCircle(const std::vector<PickInfo>& picks);
    void SendCheck();
    void OnCheckPolicyUsabilityRep(const CheckPolicyUsabilityRep::Data& reply);
    void ShowEffect() const;
    // Takes the circle from the map.
    void Forget();
    Vector2D CirclePosition() const;

    const Policy* _policy = nullptr;
    int32_t _armyType = 0; // of the unit that it drops, or 0
    MapObjId _actorId;     // the centre on which it acts
    Ref<Object> _circleObj;
};
