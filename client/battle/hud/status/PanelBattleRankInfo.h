#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Label.h"

// The rank of the player and of his alliance on this battlefield.
class PanelBattleRankInfo : public SkeinPanel {
public:
    Ref<ui::Label> GMyRankBtn;
    Ref<ui::Label> GGangRankBtn; // with the alliance's badge
    void OnMyRankClick(ui::Event& event);
    void OnGangRankClick(ui::Event& event);

    // None outside a battle.
    static Ref<PanelBattleRankInfo> Instance() { return _instance; }
    // The player has founded, joined or left an alliance.
    void UpdatePanel() { TryUpdateView(); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    static Ref<PanelBattleRankInfo> _instance;
};
