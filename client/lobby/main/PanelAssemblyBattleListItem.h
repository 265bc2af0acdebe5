/*
 * One row of the match list: it shows a match and its battlefield, and its button hands clicks
 * back to the list that made it.
 */
#pragma once

#include "client/lobby/main/E_AssemblyEntryState.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Loader.h"

class PanelAssemblyBattleList;
namespace qv {
struct LeagueMatchTime;
}

// One match, with its times.
class PanelAssemblyBattleListItem : public SkeinPanel {
public:
    Ref<ui::Loader> BattleIcon;
    Ref<ui::Text> GNameText, GBattleTimeText, GVoteTimeText, GMaxPlayerNumText, GGangNumRangeText;
    Ref<ui::Text> GRegisterStartText, GRegisterEndText, GBattleStartText;
    Ref<ui::Label> RankIcon1, RankIcon2;
    Ref<ui::Button> RegisterBtn;
    void OnBattleInfoClick(ui::Event& event);
    void OnRegisterClick(ui::Event& event);

    void SetData(Ref<PanelAssemblyBattleList> list, E_AssemblyEntryState state, bool isRegistered,
                 const LeagueMatchTime& match);

protected:
    void UpdateView() override;

private:
    void ShowButton(int32_t lowestLevel);

    Ref<PanelAssemblyBattleList> _list;
    // The role's state, which can concern another match; _isRegistered is about this one.
    E_AssemblyEntryState _assemblyEntryState{};
    bool _isRegistered = false;
    // Not owned. Null until SetData, and UpdateView and the click handlers dereference it
    // unchecked.
    const LeagueMatchTime* _matchTimeConfig = nullptr;
};
