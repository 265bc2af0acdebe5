#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/globallist_army.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Text.h"

#include <optional>
#include <vector>

// The player's armies in six groups: those in no group, and five of the player's own. A numbered flag selects a whole
// group on the map, also while the list is closed.
class PanelSelectTroopList : public SkeinPanel {
public:
    Ref<ui::List> DirectoryList, TroopsList, FlagList;
    Ref<ui::Text> TroopsTitle, EmptyText;
    void OnTroopClick(ui::Event& event);
    void OnExpendGroupClick(ui::Event& event);

    // For a request: every army.
    static constexpr int32_t ALL_INDEX = -1;
    static void RequestArmyListGroupArmyList(int32_t group);
    void HidePanel();

    static std::string GroupName(int32_t group);
    // None for an army that is carried inside another unit, and for a weapon that no table knows.
    static std::optional<PickInfo> PickOf(const GroupArmy& army);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void Start() override;
    void UpdateView() override;

private:
    using Armies = std::vector<Shared<GroupArmy>>;

    void RequestArmyListGroupList();
    void OnArmyListGroupListRes(const Shared<ArmyListGroupListRes::Data>& reply);
    void OnArmyListGroupArmyListRes(const ArmyListGroupArmyListRes::Data& reply);
    void OnArmyListArmyToGroupRes(const ArmyListArmyToGroupRes::Data& reply);
    void OnTroopSelectedChange(ui::Event& event);

    void AddFlag(int32_t group);
    void OpenGroup(int32_t group);
    void DrawTitle();
    void DrawArmies();
    void SelectGroup(int32_t group);

    // The group that the player has looked at last, in this battle or an earlier one.
    static int32_t Layer1Index;
    Shared<ArmyListGroupListRes::Data> _layer1Data;
    Map<int32_t, Armies> _layer2Data; // by group
    std::optional<int32_t> _toSelect; // the group whose armies the player waits for
};
