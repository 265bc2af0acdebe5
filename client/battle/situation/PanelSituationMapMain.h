#pragma once

#include "client/battle/situation/PanelSituationMap.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

// The frame around the map of the whole battlefield: its name, what the player sees of it at the moment, the marks of
// the alliance, and a choice of what is to be shown.
class PanelSituationMapMain : public SkeinPanel {
public:
    Ref<ui::Text> BattleName, BattleId;
    Ref<ui::Container> MapLoader; // the map
    Ref<ui::List> LegendList;     // a button for each kind of marks
    Ref<ui::Container> JumpTip;
    Ref<ui::Node> GMyLocation;
    void OnShowLegendClick(ui::Event& event);

protected:
    void Start() override;
    void OnEnable() override;

private:
    void OnVoteDetail(const DeclareWinInfoRep::Data& reply);
    void ShowLegend();
    void SetMyViewPort();
    void UpdateGangMarkingView();
    void ShowJumpTips(const CityBelongInfoRes::Data* place, const std::string& description);

    Ref<PanelSituationMap> _panelSituationMap;
};
