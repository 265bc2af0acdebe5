#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/mission.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct BattlePlot;
}

// The battlefield's story, stage by stage: what each asks for, how long it goes on, and its reward.
class PanelSituationBattlePlot : public SkeinPanel {
public:
    Ref<ui::List> TabList, RewardGrid;
    Ref<ui::Text> Title, Describe, BuffDes, BattleEndRules, EndTime;
    Ref<ui::Loader> Icon, IconBig;
    Ref<ui::Node> GTipsBtn;
    void OnGetRewardClick(ui::Event& event);
    void OnIconClick(ui::Event& event);
    void OnJumpRecordClick(ui::Event& event);
    void OnClosePlotInfoClick(ui::Event& event);

    // Asks anew, at each visit.
    void SetData();
    void OnShowPlotDialog();
    // Whether the reward of a stage waits; 0 for any stage.
    static bool HasReward(const LogicBattlePlotRep::Data& reply, int32_t plotId);

protected:
    void OnCreate() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    enum PlotState { Lock, Finish, Over, None }; // pages of "Task_status"

    void OnLogicBattlePlotRep(const Shared<LogicBattlePlotRep::Data>& reply);
    void OnTabChanged();
    void UpdateTabView();
    void UpdatePlotView();
    void ShowTask(const BattlePlot& plot);
    void ShowTimeLeft(const BattlePlot& plot);
    void ShowReward(const BattlePlot& plot);
    // Of the stage that runs; 0 before the first, and higher than all after the last.
    int32_t RunningOrder() const;
    PlotState StateOf(const BattlePlot& plot) const;
    Shared<BattlePlotRewardBean> ProgressOf(int32_t plotId) const;

    Shared<LogicBattlePlotRep::Data> _data;
    std::vector<const BattlePlot*> _plots; // in their order
    int32_t _curTab = 0;
    bool _isChosen = false; // by the player; else it follows the story
};
