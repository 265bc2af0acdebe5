#pragma once

#include "client/battle/select/TapTaker.h"
#include "client/ui/panels/SkeinPanel.h"
#include "engine/object/Signal.h"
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
    Signal<> OnEnd;
    Signal<int32_t> OnReleased;

protected:
    void OnDestroy() override { Forget(); }
    void UpdateView() override;

private:
    // What is released, and where. The question to the server takes it along: meanwhile the player may begin anew.
    struct Release {
        const Policy* policy = nullptr;
        MapObjId centre{};    // on which it acts
        Ref<Object> circle{}; // on the map

        Vector2D Place() const;
    };

    void PickCentre(const std::vector<PickInfo>& picks);
    // False for a place beyond the map.
    bool PlaceCircle(const std::vector<PickInfo>& picks);
    void SendCheck();
    void OnCheckPolicyUsabilityRep(const Release& asked, const CheckPolicyUsabilityRep::Data& reply);
    static void ShowEffect(const Release& release);
    void Forget();

    Release _release;
    TapTaker _taker;
};
