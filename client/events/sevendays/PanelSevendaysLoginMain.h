#pragma once

#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

namespace qv {
struct ActivitySevendaysLogin;
}

// Rewards for the first seven days on which a new role logs in.
class PanelSevendaysLoginMain : public SkeinPanel {
public:
    Ref<ui::List> GItemRow1List, GItemRow2List;
    Ref<ui::Button> GSevendayCom; // the last day
    void OnCloseClick(ui::Event&) { Close(); }

    // Opens by itself once for a role: when it has come so far in a battle that it will want the rewards.
    static void AutoShowPanel(const PlayerManager::LevelUp& change);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Claim(const ActivitySevendaysLogin& day);
    void OnClaimed(const ActivitySevendaysLogin& day);
};
