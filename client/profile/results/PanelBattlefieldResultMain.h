#pragma once

#include "client/profile/results/BattlefieldResult.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "toolkit/widgets/Button.h"

class PanelBattlefieldResultOverView;
class PanelBattlefieldResultRewardDetails;
class PanelBattlefieldResultStatistics;
class PanelBattlefieldResultTianti;

// How a battle has ended: for whom, what it brought, and the figures. In the lobby the player collects the reward here;
// in the battle itself it is the way out.
class PanelBattlefieldResultMain : public PanelTabs,
                                   public OpensWith<int32_t>,
                                   public OpensWith<Shared<NotifyBattlefieldClose::Data>> {
public:
    Ref<ui::Button> CloseBtn;
    Ref<ui::Button> GDescBtn;          // tells of the first victory's bonus
    Ref<ui::Container> BattleStateCom; // won or lost
    Ref<ui::Container> TitleResourceCom;
    Ref<ui::Text> RiteofPassageLabel; // the battlefield
    Ref<ui::Text> BattlefieldDurLabel;
    Ref<ui::Text> ChampionsLabel, LeagueScoreLabel;
    Ref<ui::Text> FirstWinText;
    Ref<ui::Text> CloseCauseLabel; // why the battle is over

    void OnCloseClick(ui::Event& event);

    // One that is over, as the lobby knows it. Hidden until it has told, and gone when it doesn't.
    void Init(int32_t battleId);
    // The one that the player is in.
    void Init(const NotifyBattlefieldClose::Data& notice);
    void SetData(int32_t battleId) override { Init(battleId); }
    void SetData(Shared<NotifyBattlefieldClose::Data> notice) override { Init(*notice); }

protected:
    void Start() override;
    void UpdateView() override;

private:
    void ShowFirstWin();

    Shared<BattlefieldResult> _data;
    bool _isEnd = false; // the player is in this battle, and the window is the way out
    Ref<PanelBattlefieldResultOverView> _overviewWnd;
    Ref<PanelBattlefieldResultRewardDetails> _personalWnd;
    Ref<PanelBattlefieldResultStatistics> _statisticsWnd;
    Ref<PanelBattlefieldResultTianti> _tiantiWnd;
};
