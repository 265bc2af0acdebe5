#pragma once

#include "client/lobby/battles/BattleCard.h"
#include "toolkit/widgets/Button.h"

// The card of a battlefield where alliances fight, with the times of their league.
class PanelBattleListBigItem : public BattleCard {
public:
    Ref<ui::Text> FirstGangName, Round, SeasonTimeLb, SeasonTimeValueLb;
    Ref<ui::Text> StartRegisterTime, EndRegisterTime, StartFightTime;
    Ref<ui::Button> GangMatch;
    void OnOpenRankClick(ui::Event& event);

protected:
    void OnCreate() override;
    void UpdateView() override;

private:
    void ShowCup();
    void ShowSchedule();
    void ShowSeasonTime();
};
