#pragma once

#include "client/core/Manager.h"
#include "client/ui/panels/GuideData.h"
#include "protocol/messages/client/query.h"

#include <optional>
#include <string>
#include <vector>

class PanelGuide;
namespace qv {
struct GuideMain;
}
namespace ui {
class Container;
class Node;
}

// The tutorial. Whatever happens for the first time can start a step of it: a few effects one after the other, each at
// most once on a device. And a mission can lead the player by the hand, from one button to the next.
class GuideManager : public Component {
public:
    static Ref<GuideManager> Instance();

    // What has happened. Gives the step that belongs to it, 0 for none. Panels tell of themselves.
    int32_t CheckEnterBattleGuide();
    int32_t CheckCommandGuide(int32_t command) { return CheckGuide(CommandClick, std::to_string(command)); }
    int32_t CheckPanelGuide(const std::string& design) { return CheckGuide(OpenPanel, design); }
    int32_t CheckSelectTroopGuide(int32_t weapon) { return CheckGuide(SelectTroop, std::to_string(weapon)); }
    int32_t CheckSelectBuildingGuide(int32_t weapon) { return CheckGuide(SelectBuilding, std::to_string(weapon)); }
    void PlayGuideById(int32_t stepId);

    // A row of MissionguideConfig.
    void InitMissionGuide(int32_t missionGuideId);

    void Update() override;

protected:
    void OnCreate() override;

private:
    enum ConditionType { EnterBattle = 1, CommandClick, OpenPanel, SelectTroop, SelectBuilding, NextGuide };
    enum EffectType { Tap = 1, Dialog, Explain, DialogAndPoint };
    // What is left of a step.
    using Rows = std::vector<const GuideMain*>;

    int32_t CheckGuide(ConditionType condition, const std::string& value);
    void PlayGuide(Rows rows);
    template <class Panel, class... Data>
    void Show(const Rows& rest, const Data&... data);
    Routine ShowDialog(int32_t id, Rows rest);
    Routine ShowDialogAndPoint(const GuideMain& row, Rows rest);
    static Ref<ui::Container> HostPanel();
    static Ref<ui::Container> MainPanel();

    void OnGetCircleMapObjectsRep(const GetCircleMapObjectsRep::Data& reply);
    bool KeepBuilding();
    void LeaveMission();
    void ShowMissionStep(const Ref<ui::Container>& panel);
    void ShowMessages(const GuideData& step);
    void PointAt(Ref<ui::Node> target);
    static Ref<ui::Container> FindPanel(const std::string& design);
    static Ref<ui::Node> FindTarget(const Ref<ui::Container>& panel, const GuideData& step);

    std::vector<GuideData> _missionData;
    int32_t _guideStep = -1;   // of the mission; -1 when none runs
    std::string _missionScene; // it ends with its battle
    bool _messageIsOpen = false;
    Ref<PanelGuide> _panelGuide;
    int32_t _findBuildingId = 0; // to be selected first
    std::optional<MapObjId> _selected;
};
