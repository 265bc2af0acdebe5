#pragma once

#include "client/battle/construction/EngineersPicker.h"
#include "protocol/messages/ls/facilities.h"
#include "toolkit/widgets/Button.h"

// Which engineers work on a facility, and when: engineers have a queue. Those who have the work in theirs can do it
// first, or forget it.
class PanelFacilityBuildChooseMain : public EngineersPicker {
public:
    Ref<ui::Text> GTimeTipsText, GSortTipsText;
    Ref<ui::Button> GIsTopBtn;
    void OnOperateClick(ui::Event& event);
    void OnTopPriorityClick(ui::Event& event);
    void OnCancelClick(ui::Event& event);

    // A facility, or the place of a planned one.
    void SetData(const PickInfo& facility, FacilityBuildChooseType type);

protected:
    void Start() override;
    void SendProtocol() override;
    bool HasAll() const override { return _hasQueues; }
    bool CanGo(const GroupArmy& army, const CombatWeaponInfo& weapon) const override;
    void Sort(std::vector<Army>& armies) const override;
    Ref<ArmyPickerItem> AddRow(const Army& army) override;
    void RefreshTips() override;

private:
    void OnLogicFacilityBuildQueueRep(const LogicFacilityBuildQueueRep::Data& reply);
    using Queue = std::vector<Shared<FacilityBuildQueueInfo>>;

    static Queue QueueOf(const GroupArmy& army);
    // From 1; 0 when the army has no order for this work.
    int32_t GetIndexInBuildQueue(const GroupArmy& army) const;
    void SelectArmy() const;
    void Report(const char* button, bool isTop) const;

    bool _hasQueues = false;
    // Of the planned facility: who will build it, and its key in their queue.
    MapObjId _planner;
    int32_t _idx = -1;
};
