#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <functional>

// A group of privileges, each with a switch.
class PanelLobbyGangPrivilegeItem : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Label> Title;
    void OnShowDetailClick(ui::Event& event);

    void SetData(const Shared<GroupPrivilegeBean>& privilegeBean, std::function<void()> changeToggleClick);
    // The player has switched something.
    bool OnChangeState() const;
    // By privilege: 1 it is on, 0 not.
    Map<int32_t, int32_t> GetTargetPrivilege() const;

protected:
    void Start() override;
    void UpdateView() override;

private:
    Ref<ui::Button> ToggleAt(int32_t index) const { return ItemList->GetChild(index).As<ui::Button>(); }

    Shared<GroupPrivilegeBean> _privilegeBean;
    std::function<void()> _changeToggleClick;
};
