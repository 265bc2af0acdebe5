#pragma once

#include "client/names.h"
#include "client/ui/SkeinPanel.h"
#include "toolkit/Label.h"

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class PanelCommands;
class PanelSelectToBuildFacility;
namespace qv {
struct CommandType;
}

// The screen of a battle. It stays as long as the battle and holds everything that stands before the map: what is
// selected, what it can do, how the player stands. Each part is a panel of its own.
class PanelCharacterHead : public SkeinPanel {
public:
    Ref<ui::Component> TouchCom, SelectInfo, Cmd, BuildFacilityCom, TitleResourceCom, AnnouncementCom;
    Ref<ui::Node> PickCom;
    Ref<ui::Label> LbTroops, LbLeadPoint, LbGangLeaderPoint, BattleTime, PingText;
    void OnCityNavigateClick(ui::Event& event);
    void OnSelectAllTroopsClick(ui::Event& event);
    void OnLeaveClick(ui::Event& event);

    // None outside a battle.
    static Ref<PanelCharacterHead> Instance() { return _instance; }

    // The lower edge: commands, how to cancel the running one, or the place for a new facility.
    void ShowCmdPanel(bool isShow);
    void ShowDefaultView();
    void ResetCmd(const std::vector<const CommandType*>& cmds);
    void ShowCancel(const std::string& info, const std::string& detail, std::function<void()> onCancel);
    void ShowBuildFacility(int32_t weaponId, std::function<void()> cancelAction, std::function<void()> commitAction);

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;
    void UpdateView() override;

private:
    void ShowPing(int32_t milliseconds);
    // Two corners, in pixels from the bottom left.
    void ShowPickBox(const std::optional<std::pair<Vector2, Vector2>>& box);

    static Ref<PanelCharacterHead> _instance;
    Ref<PanelCommands> _panelCommands;
    Ref<PanelSelectToBuildFacility> _panelSelectToBuildFacility;
};
