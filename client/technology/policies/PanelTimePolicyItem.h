/*
 * Declares a policy tile and the rules for its end time, which is a server time, ForEver or
 * NotOwned. SetData has to come before OnSelected, a click or a redraw, because all three read the
 * stored policy.
 */
#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/policy.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <limits>

namespace qv {
struct Policy;
}

// A policy that the player has for a time.
class PanelTimePolicyItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> PointsText, TimeText;

    // Server times in milliseconds.
    static constexpr int64_t ForEver = std::numeric_limits<int64_t>::max();
    // Also the start value of _endTime, and what EndOf returns when no entry counts.
    static constexpr int64_t NotOwned = 0;
    static int64_t EndOf(const LobbyShowPolicyTreeRep::Data& tree, int32_t policy);
    static void ShowTime(const Ref<ui::Text>& text, int64_t end, std::function<void()> over = {});

    using Clicked = std::function<void(int32_t policy)>;
    void SetData(const Policy& policy, int64_t endTime, std::function<void()> over, Clicked clicked);
    void OnSelected(int32_t policy);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event& event);

    const Policy* TimePolicyData = nullptr;
    int64_t _endTime = NotOwned;
    // Copied into ShowTime at each redraw, so it is still here for the next one.
    std::function<void()> _EndCallback;
    Clicked _SelectedActionCallback;
};
