#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/policy.h"
#include "toolkit/widgets/Image.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <optional>

namespace qv {
struct Policy;
}

// A policy that the player can release: what it costs, how long it still cools down, and for how long the player has
// it.
class PanelPolicesBarItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Image> CDImage;
    Ref<ui::Text> NameText, PointsText, CDTimeText, ExpiresTimeText;

    static constexpr int32_t Limited = 1; // timeType of those that the player has for a time

    void SetData(const Policy& policy, const LCPolicyBean& state, std::function<void()> release);
    void SetPolicyPointColor(int32_t points);
    // It has just been released.
    void ResetTime();

    void Update() override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnItemClick(ui::Event& event);
    void ShowExpiry();

    const Policy* _policy = nullptr;
    LCPolicyBean _state;
    std::function<void()> _releaseAction;
    double _readyAt = 0;
    std::optional<int64_t> _expiresAt; // in seconds of the server's time
    std::optional<int64_t> _shownLeft;
};
