#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "toolkit/widgets/Button.h"

// The competition season: what it is about, what it brings, and who leads.
class PanelSeason : public PanelTabs, public OpensWith<int32_t> {
public:
    enum Tab { Info, Reward, Mission, RoleRank, GangRank };

    Ref<ui::Container> TitleResourceCom;
    Ref<ui::Button> RewardTab, MissionTab;
    void OnCloseClick(ui::Event&) { Close(); }

    // The tab to open on; without it what the season is about.
    void SetData(int32_t tab) override { JumpTab(static_cast<Tab>(tab)); }
    void JumpTab(Tab tab);

protected:
    void Start() override;

private:
    void UpdateTip();

    Tab _jumpTab = Info;
};
