#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/gang.h"
#include "protocol/messages/lobby/gang_duty.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"

#include <vector>

class PanelLobbyGangPrivilegeItem;

// What each duty in the player's alliance may do. The chief can change it.
class PanelLobbyGangPrivilege : public SkeinPanel {
public:
    Ref<ui::List> ItemList;
    Ref<ui::Container> TabCom;
    Ref<ui::Button> ClearBtn;
    void OnBtSaveClick(ui::Event& event);
    void OnBtClearClick(ui::Event& event);

    void SetData(const Shared<LobbySelfGangInfoRep::Data>& gang);

protected:
    void Start() override;
    void UpdateView() override;

private:
    int32_t ShownDuty() const { return TabCom->GetController("Contro_GangType")->GetSelectedIndex() + 1; }
    void Request();
    // Something is ticked that wasn't saved. An answer that comes again leaves it alone.
    bool IsChanged() const;
    void ChangeSelectedState();
    void Take(int32_t duty, const Map<int32_t, int32_t>& privileges);
    void RestoreDefaults(int32_t duty);

    Shared<LobbyGangPrivilegeRep::Data> _gangPrivilegeData; // none before the lobby has told
    std::vector<Ref<PanelLobbyGangPrivilegeItem>> _items;
    bool _isLeader = false;
    int32_t _myDuty = 0;
};
