#pragma once

#include "client/lobby/battles/BattleCard.h"
#include "client/lobby/battles/BattleFacts.h"
#include "toolkit/widgets/Button.h"

// The card of a battlefield where roles fight for themselves.
class PanelBattleListSmallItem : public BattleCard {
public:
    Ref<ui::Text> FirstWinText, DescriptionText, ScheduleText, ServerTip;
    Ref<ui::Label> RankIcon1, RankIcon2;
    Ref<ui::Button> SingleBattle, GangTeam, Rule, RankBtn;
    void OnQuickInClick(ui::Event& event);
    void OnOpenRankClick(ui::Event& event);

protected:
    void UpdateView() override;

private:
    void ShowButtons();
    bool IsLadder() const;
    // Its players meet in a room, never alone.
    bool NeedsRoom() const;
    std::string Schedule() const;
    // Why the role can't enter; empty when it can.
    std::string Obstacle(const BattleFacts::Levels& levels) const;
};
