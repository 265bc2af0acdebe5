#pragma once

#include "client/session/missions/ExtMission.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <optional>

// A mission in the list: how far it is, and what it brings. It may lead to its place, or by the hand.
class PanelMissions_Mission : public SkeinPanel {
public:
    Ref<ui::Loader> Iconloader;
    Ref<ui::Text> DescLabel;
    Ref<ui::List> RewardList;
    Ref<ui::Button> ReceiveBtn;
    void OnReceiveClick(ui::Event& event);
    void OnLookClick(ui::Event& event);

    void SetData(const ExtMission& mission, std::function<void()> claim);
    // Somebody leads the player through it.
    static bool CanShowTipGuide(const ExtMission& mission);

protected:
    void UpdateView() override;

private:
    // Where there is something to see or to do for it; none where there isn't.
    static std::function<void()> WayTo(const ExtMission& mission);
    void RefreshState();

    std::optional<ExtMission> _extMission;
    std::function<void()> _receiveClickCallback;
};
